#include "cloud/Accounts.h"

#include <filesystem>
#include <fstream>
#include <httplib.h>
#include <iostream>
#include <nlohmann/json.hpp>
#include <openssl/sha.h>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace vistrel {
namespace {

using httplib::Request;
using nlohmann::json;

constexpr size_t mostLibraries = 1000;
constexpr size_t mostBooks = 8;
constexpr size_t longestId = 128;
constexpr int tokenSeconds = 7200;

struct Answer {
    int status;
    json body;
};

// As the cloud-save service answers.
Answer Result(json result, int code = 200, const char* message = "ok") {
    return {code, {{"result", std::move(result)}, {"code", code}, {"message", message}}};
}

// As the gift-code service refuses.
Answer Error(int status, const char* name) {
    return {status, {{"error", {{"name", name}, {"message", name}}}}};
}

std::string Sha256(const std::string& bytes) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    std::string hex;
    for (const unsigned char byte : digest)
        hex += {"0123456789abcdef"[byte / 16], "0123456789abcdef"[byte % 16]};
    return hex;
}

std::string Unguessable() {
    std::random_device random;
    std::string seed;
    for (int i = 0; i < 8; ++i)
        seed += std::to_string(random()) + " ";
    return Sha256(seed).substr(0, 32);
}

int64_t NowMillis() {
    return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
}

// An empty object when the file is missing or broken.
json ReadObject(const std::filesystem::path& path) {
    const json value = json::parse(std::ifstream(path), nullptr, false, true);
    return value.is_object() ? value : json::object();
}

// Keeps the other servers off their common store. The system lets go of it when the process dies.
class StoreLock {
public:
    explicit StoreLock(const std::filesystem::path& folder) {
        std::filesystem::create_directories(folder);
        descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (descriptor < 0 || flock(descriptor, LOCK_EX) != 0)
            throw std::system_error(errno, std::generic_category());
    }
    StoreLock(const StoreLock&) = delete;
    ~StoreLock() { close(descriptor); }

private:
    int descriptor;
};

} // namespace

class Accounts::Service {
public:
    Service(const std::filesystem::path& root, std::string folder)
        : store(std::move(folder)), codes(ReadObject(root / "private/gift-codes.json")),
          credentials(ReadObject(root / "../settings.json").value("giftCodes", json::object())) {}

    // One request at a time, of all servers with this store.
    Accounts::Handler Handle(Answer (Service::*step)(const Request&)) {
        return [this, step](const Request& request, httplib::Response& response) {
            const std::scoped_lock lock(mutex);
            Answer answer;
            try {
                std::optional<StoreLock> storeLock;
                if (!store.empty()) {
                    storeLock.emplace(store);
                    state = Load();
                }
                answer = Take(step, request);
            } catch (const std::system_error& error) {
                std::cerr << "The store " << store << " cannot be used: " << error.what() << std::endl;
                answer = Result(false, 500, "the store cannot be used");
            }
            response.status = answer.status;
            response.set_content(answer.body.is_string() ? answer.body.get<std::string>() : answer.body.dump(),
                                 "application/json");
        };
    }

    Answer List(const Request& request) {
        if (!MayEnter(request))
            return Forbidden();
        json books = json::array();
        for (json book : LibraryOf(request).value("books", json::array())) {
            for (json& file : book["files"]) {
                file["url"] =
                    "http://" + request.get_header_value("Host") + "/api/file/" + book["secret"].get<std::string>();
                file.erase("content");
            }
            book.erase("secret");
            books.push_back(std::move(book));
        }
        return Result(std::move(books));
    }

    Answer Create(const Request& request) {
        if (!MayEnter(request))
            return Forbidden();
        json& library = state["libraries"][request.matches[1].str()];
        if (state["libraries"].size() > mostLibraries || library["books"].size() >= mostBooks ||
            request.body.size() > 4096)
            return Result(false, 413, "too much");
        const json wanted = json::parse(request.body);
        const std::string id = Unguessable();
        library["owner"] = Sha256(request.get_header_value("x-token"));
        library["books"].push_back({{"id", id},
                                    {"name", wanted.at("name")},
                                    {"version", wanted.at("version").get<int>()},
                                    {"description", wanted.at("description")},
                                    {"files", json::array()},
                                    {"createdAt", NowMillis()},
                                    {"updatedAt", NowMillis()},
                                    {"secret", Unguessable()}});
        return Result(id);
    }

    Answer Upload(const Request& request) {
        json* book = BookOf(request);
        if (!book)
            return Forbidden();
        if (json::parse(request.get_file_value("command").content).at("version") != (*book)["version"])
            return Result(false, 400, "illegal version");
        const httplib::MultipartFormData file = request.get_file_value("syncOne");
        if (!json::accept(file.content) || !json::accept('"' + file.filename + file.content_type + '"'))
            return Result(false, 422, "the file is no JSON");
        (*book)["updatedAt"] = NowMillis();
        (*book)["files"] = json::array({{{"name", file.filename},
                                         {"length", file.content.size()},
                                         {"sha2", Sha256(file.content)},
                                         {"contentType", file.content_type},
                                         {"createdAt", NowMillis()},
                                         {"updatedAt", NowMillis()},
                                         {"content", file.content}}});
        return Result(true);
    }

    Answer Delete(const Request& request) {
        const json* book = BookOf(request);
        if (!book)
            return Forbidden();
        json& books = state["libraries"][request.matches[1].str()]["books"];
        books.erase(std::find(books.begin(), books.end(), *book));
        return Result(true);
    }

    // It takes no token: its address is known only to whoever could list the book.
    Answer File(const Request& request) {
        for (const json& library : state.value("libraries", json::object()))
            for (const json& book : library.at("books"))
                if (book.at("secret") == request.matches[1].str() && !book.at("files").empty())
                    return {200, book.at("files").at(0).at("content")};
        return Result(false, 404, "there is no such file");
    }

    Answer Authorize(const Request& request) {
        const json sent = json::parse(request.body);
        if (sent.at("app_id") != credentials.at("appId") || sent.at("app_secret") != credentials.at("appSecret"))
            return Error(401, "InvalidAppError");
        return {200,
                {{"data",
                  {{"token_type", "Bearer"},
                   {"access_token", bearer},
                   {"expires_in", tokenSeconds},
                   {"expired_at", NowMillis() / 1000 + tokenSeconds}}}}};
    }

    Answer Exchange(const Request& request) {
        if (request.get_header_value("Authorization") != "Bearer " + bearer)
            return Error(401, "InvalidTokenError");
        const json sent = json::parse(request.body);
        std::string code = sent.at("code");
        std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
        const std::string player = sent.at("uid");
        if (!codes.contains(code) || player.size() > longestId || state["redeemed"][code].contains(player))
            return Error(400, "InvalidExchangeCodeError");
        state["redeemed"][code][player] = true;
        return {200, {{"data", {{"configs", codes.at(code)}}}}};
    }

private:
    // Whatever a malformed request makes the JSON library throw is its sender's fault.
    Answer Take(Answer (Service::*step)(const Request&), const Request& request) {
        const json before = state;
        Answer answer;
        try {
            answer = (this->*step)(request);
            if (state != before && !store.empty())
                Keep();
        } catch (const json::exception&) {
            answer = Result(false, 422, "malformed");
        }
        if (answer.status != 200)
            state = before;
        return answer;
    }

    static Answer Forbidden() { return Result(false, 403, "it is not yours"); }

    json LibraryOf(const Request& request) const {
        return state.value("libraries", json::object()).value(request.matches[1].str(), json::object());
    }

    // Nobody vouches for tokens here, so a library belongs to the token that made its first book.
    bool MayEnter(const Request& request) const {
        const std::string token = request.get_header_value("x-token");
        return !token.empty() && request.matches[1].str().size() <= longestId &&
               LibraryOf(request).value("owner", Sha256(token)) == Sha256(token);
    }

    json* BookOf(const Request& request) {
        if (MayEnter(request))
            for (json& book : state["libraries"][request.matches[1].str()]["books"])
                if (book["id"] == request.matches[2].str())
                    return &book;
        return nullptr;
    }

    json Load() const {
        const std::filesystem::path path = store / "accounts.json";
        if (!std::filesystem::exists(path))
            return json::object();
        std::ifstream file(path);
        if (!file)
            throw std::system_error(errno, std::generic_category());
        json value = json::parse(file, nullptr, false);
        if (value.is_object())
            return value;
        // It may still be mended by hand, and must not be written over.
        std::filesystem::path aside = store / "accounts.broken";
        for (int number = 2; std::filesystem::exists(aside); ++number)
            aside = store / ("accounts.broken" + std::to_string(number));
        std::filesystem::rename(path, aside);
        std::cerr << path << " is broken, and has been set aside as " << aside << std::endl;
        return json::object();
    }

    void Keep() const {
        const std::string text = state.dump(); // throws for a name that is no UTF-8
        if (!(std::ofstream(store / "accounts.new") << text << std::flush))
            throw std::system_error(errno, std::generic_category());
        std::filesystem::rename(store / "accounts.new", store / "accounts.json");
    }

    const std::filesystem::path store;
    const json codes;
    const json credentials;
    const std::string bearer = Unguessable();
    std::mutex mutex;
    json state = json::object(); // lasts only as long as the server when there is no store
};

Accounts::Accounts(const std::string& root, std::string store)
    : service(std::make_unique<Service>(root, std::move(store))) {}

Accounts::~Accounts() = default;

void Accounts::Route(httplib::Server& server, const std::function<Handler(Handler)>& wrap) {
    server.Get("/api/library/([^/]+)/books", wrap(service->Handle(&Service::List)));
    server.Put("/api/library/([^/]+)/book", wrap(service->Handle(&Service::Create)));
    server.Post("/api/library/([^/]+)/book/([^/]+)", wrap(service->Handle(&Service::Upload)));
    server.Delete("/api/library/([^/]+)/book/([^/]+)", wrap(service->Handle(&Service::Delete)));
    server.Get("/api/file/([^/]+)", wrap(service->Handle(&Service::File)));
    server.Post("/v2/auth", wrap(service->Handle(&Service::Authorize)));
    server.Post("/v2/exchange", wrap(service->Handle(&Service::Exchange)));
}

} // namespace vistrel
