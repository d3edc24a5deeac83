#include "engine/http.hpp"

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/curl.hpp"

namespace engine {
bool IgnoreCase::operator()(const std::string& a, const std::string& b) const {
  const auto low = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
  return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                      [&](char x, char y) { return low(x) < low(y); });
}

static size_t TakeBody(char* data, size_t size, size_t count, void* body) {
  constexpr size_t most = 64 << 20;
  if (static_cast<std::string*>(body)->size() > most) return 0;
  static_cast<std::string*>(body)->append(data, size * count);
  return size * count;
}
static size_t TakeHeader(char* data, size_t size, size_t count, void* headers) {
  const std::string_view line(data, size * count);
  if (const auto colon = line.find(':'); colon != line.npos) {
    const auto from = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
    const auto to = line.find_last_not_of("\r\n \t") + 1;
    (*static_cast<HttpHeaders*>(headers))[std::string(line.substr(0, colon))] =
        line.substr(from, to - std::min(from, to));
  }
  return size * count;
}

static int underWay = 0;  // of the main thread
int HttpUnderWay() { return underWay; }

namespace {
// One request on its way. Made and finished on the main thread, in between owned by the network's.
struct Transfer {
  HttpRequest request;
  HttpResponse response;
  Completion<HttpResponse> answer;
  struct Free {
    void operator()(CURL* handle) const { TheCurl().easy_cleanup(handle); }
    void operator()(curl_slist* list) const { TheCurl().slist_free_all(list); }
  };
  std::unique_ptr<CURL, Free> curl;
  std::unique_ptr<curl_slist, Free> lines;
  void Prepare();
  void Finish(CURLcode code);
};

void Transfer::Prepare() {
  curl.reset(TheCurl().NewHandle());
  for (auto& [name, value] : request.headers)
    lines.reset(TheCurl().slist_append(lines.release(), (name + ": " + value).c_str()));
  lines.reset(
      TheCurl().slist_append(lines.release(), "Expect:"));  // else a large body waits for a word from the server
  const auto set = [&](CURLoption option, auto value) { TheCurl().easy_setopt(curl.get(), option, value); };
  set(CURLOPT_URL, request.url.c_str());
  set(CURLOPT_HTTPHEADER, lines.get());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  if (request.isConfidential) KeepConfidential(curl.get(), request.url);
  set(CURLOPT_ACCEPT_ENCODING, "");
  set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
  if (request.silence > 0) {
    set(CURLOPT_CONNECTTIMEOUT_MS, long(request.silence * 1000));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, std::lround(request.silence));
  }
  if (!request.body.empty() || request.method == "POST" || request.method == "PUT") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    set(CURLOPT_POSTFIELDS, request.body.data());
  }
  if (request.method == "HEAD")
    set(CURLOPT_NOBODY, 1L);
  else if (request.method != "GET" && request.method != "POST")  // a redirected POST may become a GET
    set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  set(CURLOPT_WRITEFUNCTION, TakeBody);
  set(CURLOPT_WRITEDATA, &response.body);
  set(CURLOPT_HEADERFUNCTION, TakeHeader);
  set(CURLOPT_HEADERDATA, &response.headers);
}
void Transfer::Finish(CURLcode code) {
  long status = 0, size = 0;
  TheCurl().easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
  TheCurl().easy_getinfo(curl.get(), CURLINFO_REQUEST_SIZE, &size);
  response.wasSent = size > 0;
  if (code == CURLE_OK) {
    response.status = int(status);
    if (status >= 400) response.outcome = HttpOutcome::ProtocolError;
    return;
  }
  const bool damaged = code == CURLE_WRITE_ERROR || code == CURLE_BAD_CONTENT_ENCODING || code == CURLE_PARTIAL_FILE;
  response = {.error = TheCurl().easy_strerror(code),
              .outcome = damaged ? HttpOutcome::DataProcessingError : HttpOutcome::ConnectionError,
              .wasSent = size > 0};
}

// All requests share one thread, so that a silent server keeps nobody else waiting.
class Network {
 public:
  Network() { running = this; }
  ~Network() { Close(); }
  void Close() {
    if (!thread.joinable()) return;
    {
      std::lock_guard lock(mutex);
      closing = true;
      Wake();
    }
    thread.join();
    TheCurl().multi_cleanup(multi);
  }
  void Send(std::unique_ptr<Transfer> transfer) {
    std::lock_guard lock(mutex);
    queue.push_back(std::move(transfer));
    Wake();
  }

 private:
  void Serve() {
    {
      auto* made = TheCurl().multi_init();
      std::lock_guard lock(mutex);
      multi = made;
    }
    // The libraries that came with curl clean up at the exit, too: after this thread.
    std::atexit([] { running->Close(); });
    while (!closing) {
      Begin();
      int running = 0;
      TheCurl().multi_perform(multi, &running);
      for (int left = 0; auto* message = TheCurl().multi_info_read(multi, &left);)
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
      TheCurl().multi_poll(multi, nullptr, 0, 10000, nullptr);
    }
    for (auto& transfer : active) TheCurl().multi_remove_handle(multi, transfer->curl.get());
  }
  void Begin() {
    std::lock_guard lock(mutex);
    for (auto& transfer : std::exchange(queue, {})) {
      transfer->Prepare();
      TheCurl().multi_add_handle(multi, transfer->curl.get());
      active.push_back(std::move(transfer));
    }
  }
  void End(CURL* handle, CURLcode code) {
    TheCurl().multi_remove_handle(multi, handle);
    const auto at = std::find_if(active.begin(), active.end(), [&](auto& t) { return t->curl.get() == handle; });
    std::shared_ptr<Transfer> done = std::move(*at);
    active.erase(at);
    done->Finish(code);
    // Moved: the last hand on it must be the main thread's.
    PostToMain([done = std::move(done)] {
      --underWay;
      done->answer.Set(std::move(done->response));
    });
  }

  void Wake() {
    if (multi) TheCurl().multi_wakeup(multi);
  }

  static inline Network* running = nullptr;
  std::mutex mutex;
  CURLM* multi = nullptr;  // made by the thread
  std::vector<std::unique_ptr<Transfer>> queue, active;
  std::atomic<bool> closing = false;
  std::thread thread{[this] { Serve(); }};
};
}

Task<HttpResponse> SendHttp(HttpRequest request) {
  // What answers go to must outlive the network.
  static const bool receiver = (PostToMain([] {}), TheScheduler(), true);
  static Network network;
  auto transfer = std::make_unique<Transfer>();
  (void)receiver;
  transfer->request = std::move(request);
  auto answer = transfer->answer.Get();
  ++underWay;
  network.Send(std::move(transfer));
  return answer;
}
}
