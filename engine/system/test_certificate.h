/*
 * Makes a self-signed certificate with its key, and plays the HTTPS server that shows it. The
 * constructor fills in and signs the certificate, trust() writes it where OpenSSL looks for its
 * trusted ones, and answer() serves a single connection with it. A client has to load its trusted
 * certificates after trust() has run.
 */
#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <string>

namespace qn {

/// A server's identity for "localhost". The first one made is what this program trusts.
struct Certificate {
  Certificate() {
    // Valid from a minute ago until an hour from now.
    X509_gmtime_adj(X509_getm_notBefore(x509), -60);
    X509_gmtime_adj(X509_getm_notAfter(x509), 3600);
    X509_set_version(x509, X509_VERSION_3);
    X509_set_pubkey(x509, key);
    const auto* name = reinterpret_cast<const unsigned char*>("localhost");
    X509_NAME_add_entry_by_txt(X509_get_subject_name(x509), "CN", MBSTRING_ASC, name, -1, -1, 0);
    // Issuer and subject are the same, so the subject must be complete before it is copied here.
    X509_set_issuer_name(x509, X509_get_subject_name(x509));
    X509_EXTENSION* also = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    X509_add_ext(x509, also, -1);
    // X509_add_ext has added a copy, so this one is still ours to free.
    X509_EXTENSION_free(also);
    // Comes last, because the signature covers everything set above.
    X509_sign(x509, key, EVP_sha256());
  }
  ~Certificate() {
    X509_free(x509);
    EVP_PKEY_free(key);
  }
  void trust(const std::string& place) const {
    std::FILE* file = std::fopen(place.c_str(), "w");
    PEM_write_X509(file, x509);
    std::fclose(file);
    ::setenv("SSL_CERT_FILE", place.c_str(), 1);
  }
  /// Waits for one visitor and gives it this page, whatever it asks for.
  void answer(boost::asio::ip::tcp::acceptor& acceptor, const std::string& page) const {
    namespace ssl = boost::asio::ssl;
    ssl::context identity(ssl::context::tls_server);
    SSL_CTX_use_certificate(identity.native_handle(), x509);
    SSL_CTX_use_PrivateKey(identity.native_handle(), key);
    ssl::stream<boost::asio::ip::tcp::socket> stream(acceptor.accept(), identity);
    const std::string reply = "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(page.size()) + "\r\n\r\n" + page;
    boost::system::error_code error;
    char request[1000];
    // A client that refuses the certificate ends the visit here: the error skips the remaining
    // steps and nothing is thrown.
    stream.handshake(ssl::stream_base::server, error);
    if (!error) stream.read_some(boost::asio::buffer(request), error);
    if (!error) boost::asio::write(stream, boost::asio::buffer(reply), error);
  }

  // Both exist before the constructor's body runs, which fills them in.
  X509* x509 = X509_new();
  EVP_PKEY* key = EVP_EC_gen("P-256");
};

}  // namespace qn
