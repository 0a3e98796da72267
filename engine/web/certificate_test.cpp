/*
 * Checks that a request stops at a certificate nobody else has signed, before a byte of it goes
 * out. A small TLS server on a thread of its own counts connections as visitors, and those that
 * got through the handshake and sent a byte as questions. The test then compares both counts with
 * the outcome of the request.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <memory>
#include <thread>

#include "engine/testing/stage.h"
#include "engine/web/request.h"

// Speaks TLS with a certificate for this machine that it has signed itself, and notes whether anybody asked anything.
class UntrustedServer {
public:
    UntrustedServer() : context_(SSL_CTX_new(TLS_server_method()), SSL_CTX_free) {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
        // Counted from zero: 2 stands for version 3.
        X509_set_version(certificate.get(), 2);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        const auto* host = reinterpret_cast<const unsigned char*>("localhost");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, host, -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        // Signed last, since the signature covers the fields set above; issuer and subject are the
        // same name.
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        SSL_CTX_use_certificate(context_.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context_.get(), key.get());

        // The port is left at 0, so the system picks a free one, and getsockname reads which.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        socket_ = socket(AF_INET, SOCK_STREAM, 0);
        bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
        listen(socket_, 4);
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread_ = std::thread([this] { Serve(); });
    }
    ~UntrustedServer() {
        // Shutting the socket down makes the waiting accept fail, which ends Serve. The descriptor
        // is closed after the join, so that the thread can't use a number that was given away
        // again.
        shutdown(socket_, SHUT_RDWR);
        thread_.join();
        close(socket_);
    }

    int port = 0;
    std::atomic<int> visitors = 0, questions = 0;

private:
    void Serve() {
        int visitor;
        while ((visitor = accept(socket_, nullptr, nullptr)) >= 0) {
            ++visitors;
            const std::unique_ptr<SSL, decltype(&SSL_free)> talk(SSL_new(context_.get()), SSL_free);
            SSL_set_fd(talk.get(), visitor);
            char first = 0;
            if (SSL_accept(talk.get()) == 1 && SSL_read(talk.get(), &first, 1) == 1) ++questions;
            close(visitor);
        }
    }

    std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context_;
    int socket_ = -1;
    std::thread thread_;
};

TEST(WebCertificate, MustBeVouchedForBeforeAnythingIsSent) {
    Stage stage;
    UntrustedServer server;
    const WebRequest request(WebCall::Get(Concat("https://localhost:", server.port, "/")).Header("token", "SECRET"));
    EXPECT_TRUE(stage.RunUntil([&] { return request.IsDone(); }));
    EXPECT_EQ(request.Outcome(), WebOutcome::NoConnection);
    EXPECT_EQ(request.Error(), "The server's certificate can't be trusted");
    // One visitor shows that the connection came about, so it was the certificate that ended it
    // and not a missing server.
    EXPECT_EQ(server.visitors, 1);
    EXPECT_EQ(server.questions, 0);
}
