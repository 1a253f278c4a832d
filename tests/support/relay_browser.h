/*
 * Requests the address in the entrance file once, keeps the cookies of that response and sends
 * them with each later request.
 */
#pragma once

#include <QRegularExpression>

#include "platform/services/whole_file.h"
#include "platform/web/http_client.h"

// Stands for a browser without scripts that has opened the entrance file of a WebRelay.
class RelayBrowser {
public:
    explicit RelayBrowser(const QString& entranceFile)
        : Entrance(QRegularExpression(uR"(url=([^"]+))"_s)
                       .match(QString::fromLatin1(ReadWholeFile(entranceFile)))
                       .captured(1)),
          Origin(Entrance.section(u'/', 0, 2)) {
        // Keeps requests to this machine away from a configured proxy.
        qputenv("no_proxy", "127.0.0.1,localhost");
        cookies_ = SendHttp({.Address = Entrance}).Cookies;
    }

    HttpResponse Ask(const QString& path, HttpRequest request = {}) const {
        request.Address = Origin + path;
        request.Cookies = cookies_;
        return SendHttp(request);
    }

    // Origin is made from Entrance, so Entrance must be declared first.
    const QString Entrance, Origin;

private:
    QStringList cookies_;
};
