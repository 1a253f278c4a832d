#pragma once

#include <QByteArray>
#include <chrono>

#include "platform/web/web_error.h"

struct HttpRequest {
    QString Method = u"GET"_s;
    QString Address;
    QStringList Headers;  // "Name: value"
    QByteArray Body;
    QString UserName;  // basic authentication when there is one
    QString Password;
    std::chrono::milliseconds TimeLimit = std::chrono::seconds(60);  // of the whole call
    QString Proxy;                                                   // "host:port"
    QStringList Cookies;                                             // of an earlier answer
};

struct HttpResponse {
    int Status = 0;
    QString ContentType;
    QByteArray Body;
    QString Location;     // the whole address to which it points
    QStringList Cookies;  // all that hold now, in a form that only a request needs to know

    bool IsSuccess() const { return Status >= 200 && Status < 300; }
};

// Waits for the answer, in any thread. Every status is an answer, also one that points elsewhere: what is meant for
// one server never goes to another. Raises EWebError when there is no answer.
HttpResponse SendHttp(const HttpRequest& request);
