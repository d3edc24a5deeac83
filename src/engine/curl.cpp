#include "engine/curl.hpp"

#include <dlfcn.h>
#include <openssl/crypto.h>
#include <sys/socket.h>

#include <cstdlib>
#include <stdexcept>

#include "engine/addresses.hpp"

namespace engine {
// Its own clean-up could run at the exit while another thread is still loading it.
static const int staysToTheEnd = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

Curl::Curl() : library(dlopen("libcurl.so.4", RTLD_NOW)) {
  const auto find = [this]<class F>(F& function, const char* name) {
    if (!library) throw std::runtime_error(dlerror());
    function = reinterpret_cast<F>(dlsym(library, name));
    if (!function) throw std::runtime_error(dlerror());
  };
#define FIND(name) find(name, "curl_" #name);
  EACH_CURL_CALL(FIND)
#undef FIND
  global_init(CURL_GLOBAL_DEFAULT);
}
const Curl& TheCurl() {
  static const Curl curl;
  return curl;
}
CURL* Curl::NewHandle() const {
  CURL* handle = easy_init();
  easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  // Else whoever gives up waits until his name has been looked up, which takes 10 s without a network.
  easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
  if (const char* own = std::getenv("SSL_CERT_FILE")) easy_setopt(handle, CURLOPT_CAINFO, own);
  return handle;
}

static curl_socket_t OpenNearby(void*, curlsocktype, curl_sockaddr* there) {
  if (!IsPrivateAddress(AddressIn(there->addr))) return CURL_SOCKET_BAD;
  return socket(there->family, there->socktype | SOCK_CLOEXEC, there->protocol);
}
void KeepConfidential(CURL* handle, const std::string& url) {
  TheCurl().easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 0L);
  if (url.starts_with("https://")) return;
  TheCurl().easy_setopt(handle, CURLOPT_NOPROXY, "*");
  TheCurl().easy_setopt(handle, CURLOPT_OPENSOCKETFUNCTION, OpenNearby);
}
}
