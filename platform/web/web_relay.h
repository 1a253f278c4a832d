#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "platform/web/loopback_server.h"

// A browser lets a page log in only at the site from which it came. So the relay serves a page of ours to the user's
// browser, and passes every other path on to one site, whose cookies it keeps.
//
// To the page, the status 503 means that the site has heard nothing; any other failure leaves that open.
//
// The page is never written to the disk. One browser is let in, by a secret that works once and that stands in a file
// of the user's own: an address on a command line could be read by everybody.
class WebRelay {
public:
    struct Settings {
        QString site;  // "https://host"
        // Under OwnPath by their names. The browser is led to "page", which reports to "alive" every few seconds and
        // to "gone" when it is left.
        std::map<QString, HttpResponse> files;
        QString folder;  // for the file that lets the browser in; with its separator
        std::chrono::milliseconds timeLimit = std::chrono::seconds(60);  // of a call to the site
        // It ends after so long without a report; a page in the background reports once a minute.
        std::chrono::milliseconds longestSilence = std::chrono::minutes(5);
        std::chrono::milliseconds timeToReload = std::chrono::seconds(10);
    };
    static constexpr QStringView OwnPath = u"/_relay/";

    explicit WebRelay(Settings settings);
    ~WebRelay();

    const QString& EntranceFile() const { return entranceFile_; }  // to be opened in the browser; gone once it was
    bool HasEnded() const { return hasEnded_; }

private:
    using Clock = std::chrono::steady_clock;

    void WriteEntranceFile() const;
    void Run();
    HttpResponse Answer(const LoopbackRequest& request);
    HttpResponse Admit();
    bool IsAdmitted(const LoopbackRequest& request) const;
    HttpResponse AnswerOwnPath(const QString& name);
    HttpResponse ForwardToSite(const LoopbackRequest& request);
    QString Host() const;

    Settings settings_;
    LoopbackServer server_;
    const QString secret_, ownCookie_, entranceFile_;
    std::atomic<bool> isSecretUsed_ = false, hasEnded_ = false;
    std::atomic<Clock::time_point> endTime_;
    std::atomic<bool> isStopped_ = false;
    std::mutex siteMutex_;
    QStringList siteCookies_;
    std::thread thread_;
};
