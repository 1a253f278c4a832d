#pragma once

#include <QByteArray>
#include <chrono>

#include "platform/web/web_error.h"

struct HttpRequest {
    QString Method = u"GET"_s;
    QString Address;
    QStringList Headers;  // "Name: value"
    QByteArray Body;
    QString UserName;  // if not empty, basic authentication is used
    QString Password;
    std::chrono::milliseconds TimeLimit = std::chrono::seconds(60);  // for the whole call
    QString Proxy;                                                   // "host:port"
    QStringList Cookies;                                             // those of an earlier HttpResponse
};

struct HttpResponse {
    int Status = 0;
    QString ContentType;
    QByteArray Body;
    QString Location;     // complete address of a redirection
    QStringList Cookies;  // all current cookies, as HttpRequest::Cookies needs them

    bool IsSuccess() const { return Status >= 200 && Status < 300; }
};

// Sends a request and waits for the response, in any thread. Every HTTP status counts as a response. Redirections are
// not followed, so that data for one server never goes to another. Raises EWebError when there is no response.
HttpResponse SendHttp(const HttpRequest& request);
