/*
 * Fetches web pages through curl on a worker, or answers from the answers map when the network is
 * off. Get and Head both go to Ask, which records the request and picks one of the two ways.
 * Either way the answer passes through Checked, so an error status is treated alike in both.
 * Within AskNetwork, Collect gathers the body piece by piece while curl runs.
 */
#include "services/http/Http.hpp"

#include <curl/curl.h>

#include <memory>

namespace {

constexpr const char* AllowedKinds = "http,https";
// 32 << 20 is 33,554,432 bytes, or 32 MiB.
constexpr size_t LargestAnswer = 32 << 20;

size_t Collect(char* data, size_t size, size_t count, void* target) {
  auto& body = *static_cast<std::string*>(target);
  // Returning less than was offered makes curl stop with a write error, which AskNetwork throws as
  // a Fault. The test comes before the append, so the body never grows past the limit.
  if (body.size() + size * count > LargestAnswer) return 0;
  body.append(data, size * count);
  return size * count;
}

HttpAnswer AskNetwork(const std::string& address, const std::string& accept, bool isHead, double limit) {
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request(curl_easy_init(), curl_easy_cleanup);
  if (!request) throw Fault("no request can be made");
  HttpAnswer answer;
  curl_easy_setopt(request.get(), CURLOPT_URL, address.c_str());
  curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, AllowedKinds);
  // Redirects have a list of their own in curl; the line above covers only the first address.
  curl_easy_setopt(request.get(), CURLOPT_REDIR_PROTOCOLS_STR, AllowedKinds);
  curl_easy_setopt(request.get(), CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(request.get(), CURLOPT_MAXREDIRS, 8L);
  // Requests run on worker threads, and curl must not use signals for its timeouts there.
  curl_easy_setopt(request.get(), CURLOPT_NOSIGNAL, 1L);
  // Seconds become milliseconds, so 60 gives 60000. The limit spans the whole transfer, redirects
  // included; to curl, 0 would mean no limit.
  curl_easy_setopt(request.get(), CURLOPT_TIMEOUT_MS, static_cast<long>(limit * 1000));
  curl_easy_setopt(request.get(), CURLOPT_NOBODY, isHead ? 1L : 0L);
  curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, &Collect);
  curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &answer.body);
  // Curl keeps only the pointer to this list, so it must live until the request has been
  // performed.
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(
      accept.empty() ? nullptr : curl_slist_append(nullptr, ("Accept: " + accept).c_str()), curl_slist_free_all);
  if (headers) curl_easy_setopt(request.get(), CURLOPT_HTTPHEADER, headers.get());
  if (auto result = curl_easy_perform(request.get()); result != CURLE_OK) throw Fault(curl_easy_strerror(result));
  long status = 0;
  const char* type = nullptr;
  curl_easy_getinfo(request.get(), CURLINFO_RESPONSE_CODE, &status);
  curl_easy_getinfo(request.get(), CURLINFO_CONTENT_TYPE, &type);
  answer.status = static_cast<int>(status);
  // "text/html; charset=utf-8" becomes "text/html". Without a semicolon, find gives npos and
  // substr keeps the whole text. The pointer belongs to the request, so the text is copied out
  // before that is cleaned up.
  answer.mediaType = type ? std::string(type).substr(0, std::string(type).find(';')) : "";
  return answer;
}

// A Get with 404 throws "the server answered 404 NotFound", while a Head with 404 returns its
// answer.
HttpAnswer Checked(HttpAnswer answer, bool isHead) {
  if (!isHead && answer.status >= 400)
    throw Fault("the server answered " + std::to_string(answer.status) + " " + answer.StatusName());
  return answer;
}

}  // namespace

std::string HttpAnswer::StatusName() const {
  switch (status) {
    case 200: return "OK";
    case 204: return "NoContent";
    case 301: return "MovedPermanently";
    case 302: return "Found";
    case 400: return "BadRequest";
    case 401: return "Unauthorized";
    case 403: return "Forbidden";
    case 404: return "NotFound";
    case 429: return "TooManyRequests";
    case 500: return "InternalServerError";
    case 502: return "BadGateway";
    case 503: return "ServiceUnavailable";
    default: return std::to_string(status);
  }
}

Http& Http::Instance() {
  static auto& instance = *new Http;
  return instance;
}

// Leaves usesNetwork as it was.
void Http::Reset() {
  StandIn::Reset();
  answers.clear();
}

Task<HttpAnswer> Http::Get(const std::string& address, double limit) { return Ask(address, "", false, limit); }
Task<HttpAnswer> Http::Head(const std::string& address, const std::string& accept, double limit) {
  return Ask(address, accept, true, limit);
}

Task<HttpAnswer> Http::Ask(const std::string& address, const std::string& accept, bool isHead, double limit) {
  Record(isHead ? "Head" : "Get", address);
  // Any mode but Normal takes the way below even with the network on. The lambda copies its
  // values, since the caller's strings may be gone when the worker runs.
  if (usesNetwork && mode == ServiceMode::Normal)
    return Worker::Run([=] { return Checked(AskNetwork(address, accept, isHead, limit), isHead); });
  Task<HttpAnswer> task;
  Answer([this, task, address, isHead]() mutable {
    task.RunWith([&] {
      auto found = answers.find(address);
      if (Fails() || found == answers.end()) throw Fault("\"" + address + "\" does not answer");
      return Checked(found->second, isHead);
    });
  });
  return task;
}
