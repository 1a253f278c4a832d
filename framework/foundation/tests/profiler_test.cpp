#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <QDir>
#include <QStringEncoder>

#include "framework/foundation/custom_prm.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/profiler_client.h"
#include "framework/foundation/zel_profiler.h"
#include "platform/services/json.h"
#include "platform/services/text_file.h"
#include "tests/support/company_session.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

namespace {

class Profiler : public testing::Test {
protected:
    static QStringList LinesOf(const QString& pattern) {
        const QDir folder(GetSpecialFolder(28));
        const QStringList files = folder.entryList({pattern});
        return files.isEmpty() ? QStringList()
                               : ReadTextFile(folder.filePath(files[0])).split(u"\r\n"_s, Qt::SkipEmptyParts);
    }

    TemporaryHome home_;
    CompanySession<> company_;
};

TEST_F(Profiler, WritesNoFileWhenSwitchedOff) {
    TZelProfiler::StartInstance();
    ProfilerMark(u"A");
    TZelProfiler::EndInstance();
    EXPECT_TRUE(LinesOf(u"ZelProfiler*"_s).isEmpty());
}

TEST_F(Profiler, NestedSectionIsCountedButNotTimedTwice) {
    company_->PrgParam()->AddPrgItem(u"GENEL"_s, u"ZELPROFILER_SNAPSHOT"_s, u"0"_s);
    TZelProfiler::StartInstance();
    {
        const ProfiledSection outer(u"A");
        ProfilerMark(u"A");
    }
    TZelProfiler::Instance()->Start(u"B"_s);
    Answers user;
    user.Box(mrOk);
    TZelProfiler::EndInstance();
    EXPECT_EQ(user.Shown, QStringList{u"Sonlanmayan prosedürler: \r\nB\r\n"_s});
    const QStringList a = LinesOf(u"ZelProfiler_2*.csv"_s).value(1).split(u';');
    ASSERT_EQ(a.size(), 16);
    EXPECT_EQ(a.first(2), (QStringList{u"A"_s, u"2"_s}));
    EXPECT_GT(a[2].toLongLong(), 0);
    EXPECT_EQ(a[8], a[2]);
    EXPECT_EQ(a[11], a[2]);
    EXPECT_EQ(LinesOf(u"ZelProfiler_SnapShot_*"_s).filter(u"Description;Count;"_s).size(), 2);
}

TEST_F(Profiler, ApplicationReceivesRecordsUntilItDisablesThem) {
    TZelvarProfilerClient client;
    client.SendProfilerData({.text = u"nobody listens"_s});
    const int server = socket(AF_UNIX, SOCK_SEQPACKET, 0);
    sockaddr_un address{.sun_family = AF_UNIX};
    std::ranges::copy(MessagePipe::PathOf(u"PipeServer"_s).toUtf8(), address.sun_path);
    ASSERT_EQ(bind(server, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    listen(server, 1);

    client.SendProfilerData({.type = DebugRecord::Sql, .text = QString(40000, u'x')});
    const int peer = accept(server, nullptr, nullptr);
    const auto receive = [peer] {
        QByteArray message(70000, 0);
        return message.first(std::max<ssize_t>(recv(peer, message.data(), 70000, MSG_DONTWAIT), 0));
    };
    EXPECT_EQ(receive(), QByteArray("\x10\0\0\0MAGCSTMBMAGC", 16));
    QByteArray text = receive();
    EXPECT_EQ(text.size(), 65534);
    text += receive();
    EXPECT_EQ(receive(), QByteArray("\x10\0\0\0MAGCETMBMAGC", 16));
    const Json record = ParseJson(QString(QStringDecoder(QStringDecoder::Utf16LE).decode(text)));
    EXPECT_EQ(record["Type"], 1);
    EXPECT_EQ(JsonMemberText(record, "Command").size(), 40000);
    EXPECT_EQ(record["ScreenShot"], "");

    const QByteArray reply = QStringEncoder(QStringEncoder::Utf16LE).encode(uR"({"ProfilerEnable":false})"_s);
    send(peer, reply.data(), size_t(reply.size()), 0);
    client.SendProfilerData({.text = u"SELECT 1"_s});
    EXPECT_TRUE(receive().isEmpty());
    close(peer);
    close(server);
}

}  // namespace
