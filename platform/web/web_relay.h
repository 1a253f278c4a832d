#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "platform/web/loopback_server.h"

// A browser lets a page log in only at the site from which the page came. So the relay serves a page of ours to the
// user's browser, forwards all other paths to one site, and keeps that site's cookies.
// Status 503 tells the page that the site has received nothing. After any other failure it may have received the
// request.
// The page is never written to the disk. Only one browser is admitted, by a secret that works once. The secret is in a
// file that only the user can read, because everybody could read an address on a command line.
class WebRelay {
public:
    struct Settings {
        QString site;  // "https://host"
        // Served under OwnPath by their names. The browser opens "page", which calls "alive" every few seconds, and
        // "gone" when the user leaves it.
        std::map<QString, HttpResponse> files;
        QString folder;  // for the file that admits the browser; ends with a separator
        std::chrono::milliseconds timeLimit = std::chrono::seconds(60);  // for one call to the site
        // The relay ends when the page hasn't called "alive" for so long. A page in the background calls it once a
        // minute.
        std::chrono::milliseconds longestSilence = std::chrono::minutes(5);
        std::chrono::milliseconds timeToReload = std::chrono::seconds(10);
    };
    static constexpr QStringView OwnPath = u"/_relay/";

    explicit WebRelay(Settings settings);
    ~WebRelay();

    const QString& EntranceFile() const { return entranceFile_; }  // open it in the browser; the relay then deletes it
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
