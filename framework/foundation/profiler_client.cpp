#include "framework/foundation/profiler_client.h"

#include <QApplication>
#include <QBuffer>
#include <QFileInfo>
#include <QStringConverter>
#include <QThread>
#include <QWidget>
#include <QtEndian>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/services/call_stack.h"
#include "platform/services/json.h"

namespace {

constexpr quint32 BlockSize = 16;
constexpr quint32 Magic = 0x4347414D;
constexpr quint32 StartOfStream = 0x424D5453;
constexpr quint32 EndOfStream = 0x424D5445;
constexpr qsizetype LongestPiece = 65534;
constexpr qsizetype LongestReply = 10240000;

QByteArray ControlBlock(quint32 code) {
    const quint32_le words[] = {quint32_le(BlockSize), quint32_le(Magic), quint32_le(code), quint32_le(Magic)};
    return QByteArray(reinterpret_cast<const char*>(words), sizeof words);
}

std::optional<quint32> ControlCodeOf(const QByteArray& message) {
    if (message.size() != BlockSize) return std::nullopt;
    const auto code = qFromLittleEndian<quint32>(message.constData() + 8);
    return message == ControlBlock(code) ? std::optional(code) : std::nullopt;
}

// Returns a picture of this program's own window. The rest of the screen is private and must not reach the profiler.
QString ScreenShot() {
    if (!qApp || QThread::currentThread() != qApp->thread() || !QApplication::activeWindow()) return {};
    QBuffer picture;
    QApplication::activeWindow()->grab().save(&picture, "JPEG");
    return QString::fromLatin1(picture.data().toBase64());
}

}  // namespace

TZelvarProfilerClient& TZelvarProfilerClient::Instance() {
    static TZelvarProfilerClient client;
    return client;
}

void TZelvarProfilerClient::SendProfilerData(const DebugRecord& record) noexcept {
    thread_local bool sending = false;  // prevents a loop, since taking the picture of the window may send records, too
    if (std::exchange(sending, true)) return;
    try {
        const std::lock_guard lock(mutex_);
        ReadReplies();
        if (profilerEnable_ && Connect()) SendStream(QStringEncoder(QStringEncoder::Utf16LE).encode(MessageOf(record)));
    } catch (const std::exception&) {
        // A record that can't be sent must not stop the program's work.
    }
    sending = false;
}

void TZelvarProfilerClient::Stop() {
    const std::lock_guard lock(mutex_);
    stopped_ = true;
    pipe_.Close();
}

void TZelvarProfilerClient::Resume() {
    const std::lock_guard lock(mutex_);
    stopped_ = false;
}

bool TZelvarProfilerClient::Connect() { return !stopped_ && (pipe_.IsOpen() || pipe_.Connect(pipeName_)); }

void TZelvarProfilerClient::SendStream(const QByteArray& bytes) {
    bool sent = pipe_.Send(ControlBlock(StartOfStream));
    for (qsizetype at = 0; sent && at < bytes.size(); at += LongestPiece)
        sent = pipe_.Send(bytes.mid(at, LongestPiece));
    if (sent) pipe_.Send(ControlBlock(EndOfStream));
}

void TZelvarProfilerClient::ReadReplies() {
    while (const std::optional<QByteArray> message = pipe_.Receive()) {
        const std::optional<quint32> code = ControlCodeOf(*message);
        if (!code && !partialReply_) {
            HandleProfilerReply(*message);
        } else if (!code) {
            if (partialReply_->size() < LongestReply) partialReply_->append(*message);
        } else {
            const auto whole = std::exchange(partialReply_, std::nullopt);
            if (code == StartOfStream) partialReply_.emplace();
            if (code == EndOfStream && whole) HandleProfilerReply(*whole);
        }
    }
}

void TZelvarProfilerClient::HandleProfilerReply(const QByteArray& reply) {
    const Json wishes = ParseJson(QString(QStringDecoder(QStringDecoder::Utf16LE).decode(reply)));
    stackTraceEnable_ = JsonMember<bool>(wishes, "StackTraceEnable");
    profilerEnable_ = JsonMember<bool>(wishes, "ProfilerEnable");
    canScreenShot_ = JsonMember<bool>(wishes, "ScreenShotEnable");
}

QString TZelvarProfilerClient::MessageOf(const DebugRecord& record) const {
    const TBasisClass* const session = ThreadSession;
    const QString database = !session                             ? QString()
                             : session->DataBaseType() == dtMsSQL ? session->DataBaseName()
                                                                  : session->DB_UserName();
    return JsonText({{"Type", int(record.type)},
                     {"TypeDesc", record.description},
                     {"DBName", database},
                     {"ApplicationID", QString::number(session ? session->MainFormHandle() : 0)},
                     {"ApplicationName", QFileInfo(GetLibraryFileName()).fileName()},
                     {"Version", GetFileVersionText()},
                     {"Command", record.text},
                     {"ParamValues", record.parameters},
                     {"StackTrace", stackTraceEnable_ ? CallStackText() : QString()},
                     {"ScreenShot", canScreenShot_ ? ScreenShot() : QString()}});
}
