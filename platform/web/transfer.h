#pragma once

#include <curl/curl.h>

#include <chrono>
#include <memory>
#include <vector>

#include "platform/web/web_error.h"

// One request to a server through libcurl, for the clients in this folder.
class WebTransfer {
public:
    // `protocols` lists the allowed ones ("http,https"). An address with another protocol is refused.
    WebTransfer(const QString& address, const char* protocols, std::chrono::milliseconds timeLimit);

    template <class Value>
    void Set(CURLoption option, Value value) {
        Check(curl_easy_setopt(curl_.get(), option, value));
    }
    void SetText(CURLoption option, const QString& text) { Set(option, text.toUtf8().constData()); }
    void SetList(CURLoption option, const QStringList& lines);
    void SetLogin(const QString& user, const QString& password);

    // Runs the transfer and waits for its end. Raises EWebError.
    void Run();

    int Status() const;  // of the server's last answer
    CURL* Handle() const { return curl_.get(); }

private:
    void Check(CURLcode result) const;

    std::vector<std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>> lists_;
    char detail_[CURL_ERROR_SIZE] = {};
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl_;  // destroyed first, since it still uses the two above
};
