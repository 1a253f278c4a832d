#include "platform/web/web_relay.h"

#include <QFile>
#include <QRandomGenerator>
#include <QUrl>
#include <QUuid>

namespace {

enum Status { Ok = 200, Forbidden = 403, NotFound = 404, BadGateway = 502, SiteNotReached = 503 };

QString NewSecret() {
    quint32 words[8];
    QRandomGenerator::system()->fillRange(words);
    return QString::fromLatin1(QByteArray(reinterpret_cast<const char*>(words), sizeof words).toHex());
}

QByteArray BuildRedirectingPage(const QString& address) {
    return uR"(<!DOCTYPE html><meta http-equiv="refresh" content="0; url=%1">)"_s.arg(address).toLatin1();
}

bool IsText(const QString& contentType) {
    return contentType.startsWith(u"text/") || contentType.contains(u"script") || contentType.contains(u"xml") ||
           contentType.contains(u"json");
}

HttpResponse FailureResponse(Status status, const Exception& error) {
    return {status, u"text/plain; charset=utf-8"_s, error.Message().toUtf8()};
}

}  // namespace

WebRelay::WebRelay(Settings settings)
    : settings_(std::move(settings)),
      secret_(NewSecret()),
      ownCookie_(u"relay%1=%2"_s.arg(server_.Port()).arg(NewSecret())),  // a cookie is sent to all ports
      entranceFile_(settings_.folder + QUuid::createUuid().toString().toUpper() + u".html"_s),
      endTime_(Clock::now() + settings_.longestSilence) {
    WriteEntranceFile();
    thread_ = std::thread([this] { Run(); });
}

WebRelay::~WebRelay() {
    isStopped_ = true;
    thread_.join();
}

QString WebRelay::Host() const { return u"127.0.0.1:%1"_s.arg(server_.Port()); }

void WebRelay::WriteEntranceFile() const {
    QFile file(entranceFile_);
    const QByteArray page = BuildRedirectingPage(u"http://"_s + Host() + OwnPath.toString() + secret_);
    if (file.open(QIODevice::WriteOnly | QIODevice::NewOnly, QFile::ReadOwner | QFile::WriteOwner) &&
        file.write(page) == page.size() && file.flush())
        return;
    file.remove();
    throw EStreamError(u"Dosyaya yazılamadı: "_s + entranceFile_);
}

void WebRelay::Run() {
    server_.ServeWhile([this] { return !isStopped_ && Clock::now() < endTime_.load(); },
                       [this](const LoopbackRequest& request) { return Answer(request); });
    QFile::remove(entranceFile_);
    settings_.files.clear();
    siteCookies_.clear();
    hasEnded_ = true;
}

HttpResponse WebRelay::Answer(const LoopbackRequest& request) {
    // Refuses other host names of this machine, since web pages under such a name could read the answers.
    if (request.Header(u"host"_s) != Host() || !request.Target.startsWith(u'/')) return {Forbidden};
    const bool isOwn = request.Target.startsWith(OwnPath);
    const QString name = request.Target.mid(OwnPath.size());
    if (isOwn && name == secret_ && !isSecretUsed_.exchange(true)) return Admit();
    if (!IsAdmitted(request)) return {Forbidden};
    return isOwn ? AnswerOwnPath(name) : ForwardToSite(request);
}

// Leads the browser on by a page and not by an HTTP redirection: the browser comes from a file, so it wouldn't send the
// cookie after a redirection.
HttpResponse WebRelay::Admit() {
    QFile::remove(entranceFile_);
    return {.Status = Ok,
            .ContentType = u"text/html"_s,
            .Body = BuildRedirectingPage(OwnPath.toString() + u"page"_s),
            .Cookies = {ownCookie_ + u"; Path=/; HttpOnly; SameSite=Strict"_s}};
}

bool WebRelay::IsAdmitted(const LoopbackRequest& request) const {
    // The browser also sends this cookie with requests from pages on other ports of this machine, but marks such
    // requests.
    const QString sender = request.Header(u"sec-fetch-site"_s);
    return request.Header(u"cookie"_s).split(u"; "_s).contains(ownCookie_) && sender != u"same-site" &&
           sender != u"cross-site";
}

HttpResponse WebRelay::AnswerOwnPath(const QString& name) {
    endTime_ = Clock::now() + (name == u"gone" ? settings_.timeToReload : settings_.longestSilence);
    if (name == u"alive" || name == u"gone") return {Ok};
    const auto file = settings_.files.find(name);
    return file == settings_.files.end() ? HttpResponse{NotFound} : file->second;
}

HttpResponse WebRelay::ForwardToSite(const LoopbackRequest& request) {
    HttpRequest call{.Method = request.Method,
                     .Address = settings_.site + request.Target,
                     .Body = request.Body,
                     .TimeLimit = settings_.timeLimit};
    for (const QString& name : {u"content-type"_s, u"accept"_s, u"accept-language"_s, u"user-agent"_s})
        if (request.Headers.contains(name)) call.Headers.append(name + u": "_s + request.Header(name));

    HttpResponse answer;
    try {
        // The calls run one after the other, so that each one sends the cookies of the call before.
        const std::lock_guard lock(siteMutex_);
        if (isStopped_) return {SiteNotReached};
        call.Cookies = siteCookies_;
        answer = SendHttp(call);
        siteCookies_ = std::exchange(answer.Cookies, {});
    } catch (const EServerNotReached& error) {
        return FailureResponse(SiteNotReached, error);
    } catch (const EWebError& error) {
        return FailureResponse(BadGateway, error);
    }
    // Only the relay itself may answer 503, which means that the site has received nothing.
    if (answer.Status == SiteNotReached) answer.Status = BadGateway;
    const QString ownOrigin = u"http://"_s + Host();
    const QString plainSite = u"http://"_s + QUrl(settings_.site).authority();
    // Some servers write the default port in their addresses.
    for (const QString& origin :
         {QString(settings_.site + u":443"_s), QString(plainSite + u":80"_s), settings_.site, plainSite}) {
        if (answer.Location == origin || answer.Location.startsWith(origin + u'/'))
            answer.Location.replace(0, origin.size(), ownOrigin);
        if (IsText(answer.ContentType)) answer.Body.replace(origin.toLatin1(), ownOrigin.toLatin1());
    }
    return answer;
}
