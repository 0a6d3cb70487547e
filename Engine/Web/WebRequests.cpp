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

struct WebRequests::Transfer {
  WebRequest Request;
  WebResponse Response;
  Framework::Deferred<WebResponse> Result;
  CURL* Handle = curl_easy_init();
  curl_slist* Headers = nullptr;
  char Error[CURL_ERROR_SIZE] = "";

  explicit Transfer(WebRequest request) : Request(std::move(request)) {
    // Without this line a body would be announced as a form.
    AddHeader("Content-Type:");
    for (const auto& [name, value] : Request.Headers) AddHeader(name + ": " + value);

    Set(CURLOPT_URL, Request.Url.c_str());
    Set(CURLOPT_CUSTOMREQUEST, Request.Method.c_str());
    if (Request.Method == "HEAD") Set(CURLOPT_NOBODY, 1L);
    if (Request.Method == "POST" || !Request.Body.empty()) {
      Set(CURLOPT_POSTFIELDS, Request.Body.c_str());
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Request.Body.size()));
    }
    Set(CURLOPT_HTTPHEADER, Headers);
    if (HaveTimeouts) Set(CURLOPT_TIMEOUT, static_cast<long>(Request.TimeoutSeconds));
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // A proxy that the user has set for everything reaches itself by these names.
    if (IsOnThisMachine(Request.Url)) Set(CURLOPT_PROXY, "");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // or the end of a request would wait for its name's lookup, however long that takes
    Set(CURLOPT_ERRORBUFFER, Error);
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_WRITEDATA, this);
    Set(
        CURLOPT_WRITEFUNCTION, +[](const char* data, std::size_t, std::size_t size, Transfer* self) {
          std::string& body = self->Response.Body;
          if (size > self->Request.MaxBytes - body.size()) return std::size_t(0);
          body.append(data, size);
          return size;
        });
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

  void Finish(CURLcode code) {
    if (code == CURLE_OK) {
      long status = 0;
      curl_easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &status);
      Response.Code = static_cast<int>(status);
      return;
    }
    Response.Body.clear();
    Response.Error = code == CURLE_WRITE_ERROR ? "The answer is too long" : *Error ? Error : curl_easy_strerror(code);
  }
};

WebRequests::WebRequests() {
  [[maybe_unused]] static const CURLcode global = curl_global_init(CURL_GLOBAL_DEFAULT);
  _curl = curl_multi_init();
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

void WebRequests::Deliver() {
  Transfers finished;
  {
    const std::lock_guard lock(_mutex);
    finished.swap(_finished);
  }
  // Whoever hears of an answer may destroy this object.
  for (const auto& transfer : finished) Guard([&] { transfer->Result.Complete(std::move(transfer->Response)); });
}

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

    int count;
    curl_multi_perform(_curl, &count);
    while (const CURLMsg* message = curl_multi_info_read(_curl, &count)) {
      const CURLcode code = message->data.result;
      const auto transfer = std::ranges::find(running, message->easy_handle, [](const auto& t) { return t->Handle; });
      curl_multi_remove_handle(_curl, (*transfer)->Handle);
      (*transfer)->Finish(code);
      const std::lock_guard lock(_mutex);
      _finished.push_back(std::move(*transfer));
      running.erase(transfer);
      --_underWay;
    }
    curl_multi_poll(_curl, nullptr, 0, 60'000, nullptr);
  }
  for (const auto& transfer : running) curl_multi_remove_handle(_curl, transfer->Handle);
  // What they hold of promises belongs to the main thread.
  const std::lock_guard lock(_mutex);
  _started = std::move(running);
}

}  // namespace Engine
