#include "engine/io/Http.h"
#include "cloud/CloudServer.h"
#include "engine/data/Files.h"
#include "support/GameTest.h"

#include <httplib.h>

namespace vistrel {
namespace {

// Runs a server while it lives.
class Listening {
public:
    explicit Listening(httplib::Server& server) : server(server), port(server.bind_to_any_port("127.0.0.1")) {
        server.set_keep_alive_max_count(1);
        thread = std::jthread([&server] { server.listen_after_bind(); });
        while (!server.is_running())
            std::this_thread::yield();
    }
    ~Listening() { server.stop(); }

    std::string Url(std::string_view scheme = "http") const { return Concat(scheme, "://127.0.0.1:", port, "/"); }

private:
    httplib::Server& server;
    int port;
    std::jthread thread;
};

class HttpTest : public GameTest {
public:
    HttpTest() { files::Replace(dataFolder + "/cloud/file", std::string(1000, 'x')); }

    HttpReply Fetch(HttpRequest request) {
        std::optional<HttpReply> reply;
        Http::I().Send(owner, std::move(request), [&](const HttpReply& answer) { reply = answer; });
        EXPECT_FALSE(reply);
        EXPECT_TRUE(RunUntil([&] { return reply.has_value(); }, 60));
        return reply.value();
    }

    CloudServer cloud{dataFolder + "/cloud"};
    const std::string fileUrl = cloud.Address() + "file";
    Object owner;
};

TEST_F(HttpTest, SendsMethodsHeadersBodiesAndForms) {
    const auto echo = [](const httplib::Request& request, httplib::Response& response) {
        response.body = Concat(request.method, " ", request.get_header_value("Token"), " ", request.body);
        for (const auto& [name, part] : request.files)
            response.body += Concat("[", name, " ", part.filename, " ", part.content, "]");
    };
    httplib::Server server;
    server.Get("/", echo).Put("/", echo).Post("/", echo).Delete("/", echo);
    const Listening listening(server);
    const std::string url = listening.Url();
    const std::string binary("a\0b", 3);

    EXPECT_EQ(Fetch({.url = url, .headers = {{"Token", "t"}}}).body, "GET t ");
    EXPECT_EQ(Fetch({.url = url, .method = HttpMethod::Put, .body = binary}).body, "PUT  " + binary);
    EXPECT_EQ(Fetch({.url = url, .method = HttpMethod::Post}).body, "POST  ");
    EXPECT_EQ(Fetch({.url = url, .method = HttpMethod::Delete}).body, "DELETE  ");
    EXPECT_EQ(Fetch({.url = url, .method = HttpMethod::Post, .form = {{"id", "7"}, {"save", binary, "s.zip"}}}).body,
              "POST  [id  7][save s.zip " + binary + "]");
    EXPECT_FALSE(Fetch({.url = url, .headers = {{"Token", "t\r\nEvil: 1"}}}).Succeeded());
}

TEST_F(HttpTest, ReachesOnlyTheWebEvenByRedirect) {
    const std::string local = "file://" + dataFolder + "/cloud/file";
    httplib::Server server;
    server.Get("/local", [&](auto&, httplib::Response& response) { response.set_redirect(local); });
    server.Get("/web", [&](auto&, httplib::Response& response) { response.set_redirect(fileUrl); });
    const Listening listening(server);

    EXPECT_FALSE(Fetch({local}).Succeeded());
    EXPECT_FALSE(Fetch({listening.Url() + "local"}).Succeeded());
    EXPECT_EQ(Fetch({listening.Url() + "web"}).body.size(), 1000u);
}

TEST_F(HttpTest, RefusesACertificateThatNobodyVouchesFor) {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", "P-256"),
                                                                  EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("127.0.0.1"), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    httplib::SSLServer server(certificate.get(), key.get());
    const Listening listening(server);

    const HttpReply reply = Fetch({listening.Url("https")});
    EXPECT_EQ(reply.status, 0);
    EXPECT_NE(reply.error.find("certificate"), std::string::npos) << reply.error;
}

TEST_F(HttpTest, OnlyAWholeSuccessLeavesAFile) {
    const std::string path = dataFolder + "/new/saved";
    EXPECT_EQ(Fetch({.url = cloud.Address() + "missing", .saveTo = path}).status, 404);
    EXPECT_FALSE(files::Exists(path));
    EXPECT_FALSE(Fetch({.url = fileUrl, .saveTo = path, .sizeLimit = 999}).Succeeded());
    EXPECT_FALSE(files::Exists(path));

    EXPECT_TRUE(Fetch({.url = cloud.Address() + "fault", .method = HttpMethod::Put, .body = "stall"}).Succeeded());
    EXPECT_FALSE(Fetch({.url = fileUrl, .timeoutSeconds = 0.1, .saveTo = path}).Succeeded());
    EXPECT_FALSE(files::Exists(path));

    cloud.SetFault(CloudServer::Fault::None);
    EXPECT_TRUE(Fetch({.url = fileUrl, .saveTo = path}).Succeeded());
    EXPECT_EQ(files::Read(path), std::string(1000, 'x'));
}

TEST_F(HttpTest, ARequestEndsWithItsOwnerOrAnAbort) {
    cloud.SetFault(CloudServer::Fault::Stall);
    auto window = std::make_unique<Object>();
    const auto never = [](const HttpReply&) { ADD_FAILURE(); };
    const HttpTransferPtr orphaned = Http::I().Send(*window, {fileUrl}, never);
    const HttpTransferPtr aborted = Http::I().Send(owner, {fileUrl}, never);
    ASSERT_TRUE(RunUntil([&] { return orphaned->Progress() == 0.5f && aborted->Progress() == 0.5f; }, 60));
    window.reset();
    aborted->Abort();
    Frames(2);
    EXPECT_TRUE(orphaned->IsOver());
}

TEST_F(HttpTest, TheCloudServerKeepsToItsFolder) {
    files::Replace(dataFolder + "/secret", "secret");
    for (const std::string& object : {std::string("../secret"), dataFolder + "/secret"})
        EXPECT_EQ(Fetch({cloud.Address() + Http::Escape(object)}).status, 404) << object;
}

} // namespace
} // namespace vistrel
