#pragma once
#include <map>
#include <string>

#include "engine/time/Tasks.hpp"
#include "services/StandIn.hpp"

struct HttpAnswer {
  int status = 0;
  std::string body, mediaType;  // the type without its parameters

  // "NotFound" for 404.
  std::string StatusName() const;
};

// Asks web servers, on workers. Only http and https, also after being sent on; certificates are checked.
class Http : public StandIn {
 public:
  static Http& Instance();

  // An error status is a failure. A request ends after its limit.
  Task<HttpAnswer> Get(const std::string& address, double limit = 60);
  // Any status is an answer.
  Task<HttpAnswer> Head(const std::string& address, const std::string& accept, double limit = 60);

  // Off in scripted runs: then these answer, by address; what has none fails.
  bool usesNetwork = false;
  std::map<std::string, HttpAnswer> answers;
  void Reset() override;

 private:
  Http() : StandIn("Http") {}
  Task<HttpAnswer> Ask(const std::string& address, const std::string& accept, bool isHead, double limit);
};
