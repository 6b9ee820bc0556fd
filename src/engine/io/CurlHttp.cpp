#include "engine/Engine.h"
#include "engine/io/Http.h"
#include "engine/motion/Routine.h"

#include <curl/curl.h>
#include <mutex>
#include <thread>

namespace vistrel {
namespace {

constexpr long maxRedirects = 5;
constexpr int abortCheckMillis = 100;
constexpr int idleMillis = 60'000;

// One transfer with all that libcurl needs for it.
class Job {
public:
    explicit Job(HttpTransferPtr wanted) : transfer(std::move(wanted)) {
        SetRoute(transfer->request);
        SetContent(transfer->request);
        Set(CURLOPT_WRITEFUNCTION, &Job::Write);
        Set(CURLOPT_WRITEDATA, this);
    }
    Job(const Job&) = delete;

    ~Job() {
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
        curl_mime_free(form);
    }

    void Finish(CURLcode result) const {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        transfer->Finish(static_cast<int>(status), result == CURLE_OK ? "" : curl_easy_strerror(result));
    }

    const HttpTransferPtr transfer;
    CURL* const handle = curl_easy_init();

private:
    template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(handle, option, value); }

    void SetRoute(const HttpRequest& request) {
        Set(CURLOPT_URL, request.url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, ToLower(request.url).starts_with("https:") ? "https" : "http,https");
        // A redirect would take the caller's headers and body to a server that it did not choose.
        Set(CURLOPT_FOLLOWLOCATION, long{request.method == HttpMethod::Get && request.headers.empty()});
        Set(CURLOPT_MAXREDIRS, maxRedirects);
        Set(CURLOPT_SSL_VERIFYPEER, 1L);
        Set(CURLOPT_SSL_VERIFYHOST, 2L);
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeoutSeconds * 1000));
        Set(CURLOPT_NOSIGNAL, 1L);
        if (request.url.starts_with("http://127.0.0.1:"))
            Set(CURLOPT_PROXY, ""); // no proxy can reach this machine's own server
    }

    void SetContent(const HttpRequest& request) {
        for (const auto& [name, value] : request.headers)
            headers = curl_slist_append(headers, Concat(name, ": ", value).c_str());
        Set(CURLOPT_HTTPHEADER, headers);
        if (request.method == HttpMethod::Get)
            return;

        if (request.form.empty()) {
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            Set(CURLOPT_POSTFIELDS, request.body.data());
        } else {
            SetForm(request.form);
        }
        if (request.method != HttpMethod::Post)
            Set(CURLOPT_CUSTOMREQUEST, request.method == HttpMethod::Put ? "PUT" : "DELETE");
    }

    void SetForm(const std::vector<FormPart>& parts) {
        form = curl_mime_init(handle);
        for (const FormPart& part : parts) {
            curl_mimepart* added = curl_mime_addpart(form);
            curl_mime_name(added, part.name.c_str());
            curl_mime_data(added, part.bytes.data(), part.bytes.size());
            if (!part.fileName.empty())
                curl_mime_filename(added, part.fileName.c_str());
            if (!part.contentType.empty())
                curl_mime_type(added, part.contentType.c_str());
        }
        Set(CURLOPT_MIMEPOST, form);
    }

    static size_t Write(char* bytes, size_t, size_t count, Job* job) {
        curl_off_t length = 0;
        curl_easy_getinfo(job->handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        job->transfer->Expect(std::max<curl_off_t>(length, 0));
        return job->transfer->Receive({bytes, count}) ? count : 0;
    }

    curl_slist* headers = nullptr;
    curl_mime* form = nullptr;
};

// Frames without a window take next to no time, so a download would seem to last for minutes of the game's time.
Routine HoldFramesBack(HttpTransferPtr transfer) {
    while (!transfer->IsOver()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        co_await NextFrame{};
    }
}

// All transfers on one thread of their own, through libcurl.
class CurlHttp : public Http {
public:
    CurlHttp() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        thread = std::jthread([this](std::stop_token stop) { Serve(stop); });
    }

    ~CurlHttp() override {
        thread.request_stop();
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
        curl_global_cleanup();
    }

private:
    void Perform(HttpTransferPtr transfer) override {
        {
            const std::scoped_lock lock(mutex);
            arrivals.push_back(transfer);
        }
        curl_multi_wakeup(multi);
        if (Engine::I().IsHeadless())
            Routines::I().Start(Owner::None(), HoldFramesBack(transfer));
    }

    void Serve(std::stop_token stop) {
        while (!stop.stop_requested()) {
            AdmitArrivals();
            int running = 0;
            curl_multi_perform(multi, &running);
            FinishEnded();
            DropOver();
            curl_multi_poll(multi, nullptr, 0, jobs.empty() ? idleMillis : abortCheckMillis, nullptr);
        }
        AdmitArrivals();
        for (const auto& [handle, job] : jobs)
            job->Finish(CURLE_ABORTED_BY_CALLBACK);
        DropOver();
    }

    void AdmitArrivals() {
        const std::scoped_lock lock(mutex);
        for (HttpTransferPtr& transfer : std::exchange(arrivals, {})) {
            auto job = std::make_unique<Job>(std::move(transfer));
            CURL* handle = job->handle;
            curl_multi_add_handle(multi, handle);
            jobs.emplace(handle, std::move(job));
        }
    }

    void FinishEnded() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left))
            if (message->msg == CURLMSG_DONE)
                jobs.at(message->easy_handle)->Finish(message->data.result);
    }

    void DropOver() {
        std::erase_if(jobs, [this](const auto& entry) {
            const bool over = entry.second->transfer->IsOver();
            if (over)
                curl_multi_remove_handle(multi, entry.first);
            return over;
        });
    }

    CURLM* multi = nullptr;
    std::map<CURL*, std::unique_ptr<Job>> jobs; // the thread's own
    std::mutex mutex;
    std::vector<HttpTransferPtr> arrivals;
    std::jthread thread;
};

} // namespace

std::unique_ptr<Http> Http::MakeDefault() {
    return std::make_unique<CurlHttp>();
}

std::string Http::Escape(const std::string& text) {
    const std::unique_ptr<char, void (*)(void*)> escaped(
        curl_easy_escape(nullptr, text.c_str(), static_cast<int>(text.size())), curl_free);
    return escaped.get();
}

} // namespace vistrel
