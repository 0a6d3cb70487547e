#include "Engine/Web/WebRequests.h"

#include <curl/curl.h>

#include <algorithm>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Log/Log.h"
#include "Engine/Web/Ping.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

bool IsOnThisMachine(const std::string& url) {
  try {
    const std::string host = UrlHost::Of(url).Name;
    return host == "localhost" || host == "127.0.0.1" || host == "::1";
  } catch (const Framework::FormatError&) {
    return false;  // the request will say what is wrong
  }
}

}  // namespace

// A request on its way, as the library curl needs it.
struct WebRequests::Transfer {
  WebRequest Request;
  WebResponse Response;
  Framework::Deferred<WebResponse> Result;
  CURL* Handle = curl_easy_init();
  curl_slist* Headers = nullptr;
  char Error[CURL_ERROR_SIZE] = "";  // curl writes here what has gone wrong

  // Nothing is sent yet: WebRequests::Work does that in another thread.
  explicit Transfer(WebRequest request) : Request(std::move(request)) {
    // Without this line, curl would add a Content-Type of its own, which says that the body is a filled-in form. If the
    // request has a Content-Type, it is added by the next line.
    AddHeader("Content-Type:");
    for (const auto& [name, value] : Request.Headers) AddHeader(name + ": " + value);

    // What is sent.
    Set(CURLOPT_URL, Request.Url.c_str());
    Set(CURLOPT_CUSTOMREQUEST, Request.Method.c_str());
    if (Request.Method == "HEAD") Set(CURLOPT_NOBODY, 1L);
    if (Request.Method == "POST" || !Request.Body.empty()) {
      Set(CURLOPT_POSTFIELDS, Request.Body.c_str());
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Request.Body.size()));
    }
    Set(CURLOPT_HTTPHEADER, Headers);

    if (HaveTimeouts) {
      Set(CURLOPT_TIMEOUT, static_cast<long>(Request.TimeoutSeconds));
      Set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(Request.StallSeconds));
      Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(Request.StallSeconds));
      Set(CURLOPT_LOW_SPEED_LIMIT, 500L);  // bytes a second
    }
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // After a change of network, all old connections are dead. So an idle one isn't used again, and a request that
    // fails closes its own. HTTP/2 would keep it.
    Set(CURLOPT_MAXAGE_CONN, 10L);  // seconds
    Set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
    // A proxy may run on another machine, and couldn't reach a server on this one.
    if (IsOnThisMachine(Request.Url)) Set(CURLOPT_PROXY, "");
    Set(CURLOPT_NOSIGNAL, 1L);    // signals don't work together with threads
    Set(CURLOPT_QUICK_EXIT, 1L);  // a request can end even while the name of the server is still being looked up

    // Where the answer goes.
    Set(CURLOPT_ERRORBUFFER, Error);
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &Transfer::Receive);
  }
  ~Transfer() {
    curl_easy_cleanup(Handle);
    curl_slist_free_all(Headers);
  }

  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(Handle, option, value);
  }
  void AddHeader(const std::string& line) { Headers = curl_slist_append(Headers, line.c_str()); }

  // Called for each part of the answer that arrives. If the answer gets too long, this returns 0, and curl ends the
  // request with a CURLE_WRITE_ERROR.
  static std::size_t Receive(const char* data, std::size_t /*always 1*/, std::size_t size, Transfer* self) {
    std::string& body = self->Response.Body;
    const bool isTooLong = size > self->Request.MaxBytes - body.size();
    if (isTooLong) return 0;
    body.append(data, size);
    return size;
  }

  void Finish(CURLcode code) {
    if (code == CURLE_OK) {
      long status = 0;
      curl_easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &status);
      Response.Code = static_cast<int>(status);
      return;
    }

    Response.Body.clear();
    const bool hasDetails = *Error != '\0';
    if (code == CURLE_WRITE_ERROR) {
      Response.Error = "The answer is too long";  // Receive has refused the rest of it
    } else if (hasDetails) {
      Response.Error = Error;
    } else {
      Response.Error = curl_easy_strerror(code);
    }
  }
};

WebRequests::WebRequests() {
  [[maybe_unused]] static const CURLcode global = curl_global_init(CURL_GLOBAL_DEFAULT);
  _curl = curl_multi_init();
#if CURL_AT_LEAST_VERSION(8, 20, 0)
  curl_multi_setopt(_curl, CURLMOPT_QUICK_EXIT, 1L);  // otherwise, the game ends only when all names are looked up
#endif
  // If an idle connection turns out to be dead, curl tries another one, but at most five times. So no more than five
  // are kept, and the last try gets a new connection.
  curl_multi_setopt(_curl, CURLMOPT_MAXCONNECTS, 5L);
  // There is no thread yet, so this wakes nobody. It only finds out whether curl has got the file descriptor by which
  // it wakes the thread later. Without it, requests would wait for a minute.
  if (curl_multi_wakeup(_curl) != CURLM_OK) {
    curl_multi_cleanup(_curl);
    throw Framework::Error("The system has no file left for web requests.");
  }
  _thread = std::thread(&WebRequests::Work, this);
  _update = FrameLoop::Current().At(FramePoint::Update).Listen(Framework::On<&WebRequests::Deliver>(this));
}

WebRequests::~WebRequests() {
  {
    const std::lock_guard lock(_mutex);
    _isEnding = true;
  }
  curl_multi_wakeup(_curl);
  _thread.join();
  curl_multi_cleanup(_curl);
}

// Another thread, which is woken up here, runs all requests.
Framework::Awaiter<WebResponse> WebRequests::Send(WebRequest request) {
  auto transfer = std::make_unique<Transfer>(std::move(request));
  auto awaiter = transfer->Result.GetAwaiter();
  ++_underWay;
  {
    const std::lock_guard lock(_mutex);
    _started.push_back(std::move(transfer));
  }
  curl_multi_wakeup(_curl);
  return awaiter;
}

// Called in each frame.
void WebRequests::Deliver() {
  Transfers finished;
  {
    const std::lock_guard lock(_mutex);
    finished.swap(_finished);
  }
  // Whoever gets an answer may destroy this object, so the loop uses nothing of it.
  for (const auto& transfer : finished) Guard([&] { transfer->Result.Complete(std::move(transfer->Response)); });
}

// What the other thread does: it runs all requests at the same time, until this object is destroyed.
void WebRequests::Work() {
  Transfers running;
  while (true) {
    const std::size_t known = running.size();
    {
      const std::lock_guard lock(_mutex);
      std::ranges::move(_started, std::back_inserter(running));
      _started.clear();
      if (_isEnding) break;
    }
    for (std::size_t i = known; i < running.size(); ++i) curl_multi_add_handle(_curl, running[i]->Handle);

    int count;  // curl wants to store a number there, which isn't needed
    curl_multi_perform(_curl, &count);
    while (const CURLMsg* message = curl_multi_info_read(_curl, &count)) {
      const CURLcode code = message->data.result;  // the message is gone once its handle is removed
      const auto transfer = std::ranges::find(running, message->easy_handle, [](const auto& t) { return t->Handle; });
      curl_multi_remove_handle(_curl, (*transfer)->Handle);
      (*transfer)->Finish(code);
      // Not left to the main thread: the handle may share parts with connections that this thread still uses.
      curl_easy_cleanup(std::exchange((*transfer)->Handle, nullptr));
      const std::lock_guard lock(_mutex);
      _finished.push_back(std::move(*transfer));
      running.erase(transfer);
      --_underWay;
    }

    // Sleeps until a server sends something, or Send or the destructor wakes it up.
    constexpr int longestSleep = 60'000;  // milliseconds
    curl_multi_poll(_curl, nullptr, 0, longestSleep, nullptr);
  }

  // Gives the requests that still run back to the main thread, where they are destroyed together with _started. This
  // also ends the coroutines that wait for them, and these may only end on the main thread. The newest requests were
  // never added to curl, which then ignores that they are removed.
  for (const auto& transfer : running) curl_multi_remove_handle(_curl, transfer->Handle);
  const std::lock_guard lock(_mutex);
  _started = std::move(running);
}

}  // namespace Engine
