#pragma once
#include <curl/curl.h>

#include <string>

namespace engine {
// The calls of curl. With it come 25 other libraries, so no picture waits for it: only threads that talk to servers
// ask for it, and the first one loads it.
struct Curl {
  void* library;
#define EACH_CURL_CALL(X) \
  X(global_init)          \
  X(slist_append)         \
  X(slist_free_all)       \
  X(easy_init)            \
  X(easy_cleanup)         \
  X(easy_setopt)          \
  X(easy_getinfo)         \
  X(easy_strerror)        \
  X(easy_send)            \
  X(easy_recv)            \
  X(multi_init)           \
  X(multi_cleanup)        \
  X(multi_add_handle)     \
  X(multi_remove_handle)  \
  X(multi_perform)        \
  X(multi_info_read)      \
  X(multi_poll)           \
  X(multi_wakeup)
#define DECLARE(name) decltype(&curl_##name) name = nullptr;
  EACH_CURL_CALL(DECLARE)
#undef DECLARE
  Curl();
  CURL* NewHandle() const;
};
const Curl& TheCurl();

// Follows no redirect, and speaks without TLS to this machine and private networks only, whatever the name leads to.
void KeepConfidential(CURL* handle, const std::string& url);
}
