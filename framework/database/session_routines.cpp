/*
 * Keeps one row in ZELSESSION for a process that is logged in, and registers the SQL procedures
 * that write or remove it. The procedures also copy the company, branch and head office flag into
 * shared values of the reader. The registered functions read these values and not the table, so
 * the names of the shared values must be the same in SetSession, RemoveSession and
 * AddSessionRoutines. The process id ties it together: it is the key of the row and tells which
 * computer and process the row belongs to.
 */
#include <QCoreApplication>
#include <QSysInfo>

#ifdef Q_OS_WIN
#include <windows.h>
#else
#include <csignal>
#endif

#include "framework/database/routines.h"
#include "framework/foundation/scramblers.h"
#include "platform/runtime/clock.h"

namespace {

// Identifies this process by its computer, process number and start time. All connections of the process share the id.
const QString& ProcessId() {
    // The static value is computed at the first call, so later calls return the same time and find
    // the row again. An example is PC1_4321_46000.250000.
    static const QString id = QSysInfo::machineHostName().left(40) + u'_' +
                              QString::number(QCoreApplication::applicationPid()) + u'_' +
                              QString::number(Now(), 'f', 6);
    return id;
}

bool IsRunning(qint64 process) {
#ifdef Q_OS_WIN
    const HANDLE handle = OpenProcess(PROCESS_QUERY_LIMITED_INFORMATION, false, DWORD(process));
    // The handle is only a probe. Left open, it would leak and keep the process object in the
    // system.
    if (handle) CloseHandle(handle);
    return handle != nullptr;
#else
    // Signal 0 sends nothing and only checks the process number. EPERM means that the process
    // exists but belongs to another user, so it counts as running.
    return kill(pid_t(process), 0) == 0 || errno == EPERM;
#endif
}

// Removes the sessions of crashed processes on this computer. Otherwise other users would see them as colleagues at
// work.
void RemoveSessionsOfDeadProcesses(SqlDriver& driver, EmbeddedReader& reader) {
    // Cuts off the last two parts, process number and time. Counting from the end keeps
    // underscores in the computer name: MY_PC_4321_46000.250000 gives MY_PC_.
    const QString host = ProcessId().section(u'_', 0, -3) + u'_';
    std::vector<QString> dead;
    const auto check = [&](std::span<const Variant> row) {
        const QString id = row[0].ToText();
        // The second part from the end is the process number, 4321 in the example above. The ids
        // are collected first and deleted after the query, so that the tables do not change while
        // they are read.
        if (id.startsWith(host) && !IsRunning(id.section(u'_', -2, -2).toLongLong())) dead.push_back(id);
    };
    // UNION drops duplicates, so an id that is in both tables is checked once.
    reader.Rows("SELECT PROCESSID FROM ZELSESSION UNION SELECT PROCESSID FROM \"##PERLOGIN\"", {}, check);
    for (const QString& id : dead) {
        // The query does not tell which table an id came from, so both tables are cleared.
        driver.Execute(u"DELETE FROM ZELSESSION WHERE PROCESSID = ?"_s, std::vector<Variant>{id});
        driver.Execute(u"DELETE FROM ##PERLOGIN WHERE PROCESSID = ?"_s, std::vector<Variant>{id});
    }
}

void RemoveSession(SqlDriver& driver, EmbeddedReader& reader) {
    driver.Execute(u"DELETE FROM ZELSESSION WHERE PROCESSID = ?"_s, std::vector<Variant>{ProcessId()});
    for (const auto& name : {u"company"_s, u"head office"_s, u"branch"_s}) reader.SetSharedValue(name, Variant());
}

// The data that a payroll session or a session of the accounting database stores about itself, in the order of the
// columns.
struct SessionRow {
    // ParseSession fills these fields by position, so a changed order must be repeated there.
    Variant user, userName, company, businessUnit, branch, log, security, group, workplaces, headOffice, mark, reserve3,
        reserve4;
};

// Tells the two kinds of session apart by the number of arguments alone.
SessionRow ParseSession(std::span<const Variant> a) {
    const Variant none = Variant::Null();
    // The long form has no company, carries the head office flag at index 4, and its arguments 9
    // to 11 are not used.
    if (a.size() == 13) return {a[0], a[1], none, a[2], a[3], a[5], a[6], a[7], a[8], a[4], a[12], none, none};
    // The short form has a company but no branch, which is stored as 0.
    if (a.size() == 12) return {a[0], a[1], a[2], a[3], 0, a[4], a[5], a[6], a[7], a[8], a[9], a[10], a[11]};
    throw EDatabaseError(u"ZSP_FRZELSESGUNCELLE: 12 or 13 arguments expected, %1 given"_s.arg(a.size()));
}

std::unique_ptr<SqlRows> SetSession(std::span<const Variant> arguments, SqlDriver& driver, EmbeddedReader& reader) {
    // Parsing comes first, so a wrong number of arguments throws before a row is touched.
    const SessionRow s = ParseSession(arguments);
    RemoveSessionsOfDeadProcesses(driver, reader);
    // A process can log in again, for instance to another company. Its old row must go first, or
    // it would have two.
    driver.Execute(u"DELETE FROM ZELSESSION WHERE PROCESSID = ?"_s, std::vector<Variant>{ProcessId()});
    driver.Execute(
        u"INSERT INTO ZELSESSION (PROCESSID, KULLANICI_NO, KULLANICI_ISIM, ISYERI, ISLETME_KODU, SUBE_KODU, "
        "LOGTUT, GUVENLIK, GRUPKODU, WORKPLACE, MERKEZMI, ISARET, YEDEK3, YEDEK4) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
        std::vector<Variant>{ProcessId(), s.user, s.userName, s.company, s.businessUnit, s.branch, s.log, s.security,
                             s.group, s.workplaces, s.headOffice, s.mark, s.reserve3, s.reserve4});
    reader.SetSharedValue(u"company", s.company);
    reader.SetSharedValue(u"branch", s.branch);
    // Exactly the text E makes a head office, any other text gives false.
    reader.SetSharedValue(u"head office", s.headOffice.ToText() == u"E");
    return nullptr;
}

std::unique_ptr<SqlRows> EndSession(std::span<const Variant>, SqlDriver& driver, EmbeddedReader& reader) {
    RemoveSession(driver, reader);
    return nullptr;
}

// Turns a value that is not set into an SQL null. A comparison with null is never true, so a view
// that filters by it selects nothing.
Variant ReadSharedValue(EmbeddedReader& reader, QStringView name) {
    const Variant value = reader.SharedValue(name);
    return value.IsNothing() ? Variant::Null() : value;
}

}  // namespace

void AddSessionRoutines(DatabaseDefinition& company) {
    const auto processId = [](std::span<const Variant>, EmbeddedReader&) { return Variant(ProcessId()); };
    company.functions.push_back({u"ZELPROCESSID"_s, 0, processId, true, ftString});

    // The views without the prefix TBL use these functions to select their rows. Without a session they show no
    // company, for a head office they show all companies.
    const auto isyeri = [](std::span<const Variant>, EmbeddedReader& reader) {
        return ReadSharedValue(reader, u"company");
    };
    const auto sube = [](std::span<const Variant>, EmbeddedReader& reader) {
        return ReadSharedValue(reader, u"branch");
    };
    const auto merkez = [](std::span<const Variant>, EmbeddedReader& reader) {
        // Gives 1 or 0, so that SQL can compare the result as a number.
        return Variant(int(reader.SharedValue(u"head office") == Variant(true)));
    };
    company.functions.push_back({u"ZELISYERI"_s, 0, isyeri, true, ftString});
    company.functions.push_back({u"ZELSUBE"_s, 0, sube, true, ftInteger});
    company.functions.push_back({u"ZELMERKEZ"_s, 0, merkez, true, ftInteger});

    // Tables store the names of users scrambled, and lists show them readable.
    const auto unscramble = [](std::span<const Variant> a, EmbeddedReader&) {
        // A missing name stays missing and is not sent through the scrambler.
        return a[0].IsNothing() ? a[0] : Variant(PlainUserName(a[0].ToText()));
    };
    const auto scramble = [](std::span<const Variant> a, EmbeddedReader&) {
        return a[0].IsNothing() ? a[0] : Variant(ScrambledUserName(a[0].ToText()));
    };
    company.functions.push_back({u"ZELKULISIM"_s, 1, unscramble, true, ftString});
    company.functions.push_back({u"ZELKULISIMSAKLA"_s, 1, scramble, true, ftString});

    // The three names share one implementation. The count of -1 sets no fixed number of arguments,
    // as SetSession accepts two.
    for (const auto& name : {u"ZSP_FRZELSESGUNCELLE"_s, u"ZSP_TVZELSESGUNCELLE"_s, u"ZSP_TVZELSESGUNCELLE_EX"_s}) {
        company.procedures.push_back({name, -1, SetSession});
    }
    for (const auto& name : {u"ZSP_PERZELSESSIL"_s, u"ZSP_ZELSESSIL"_s})
        company.procedures.push_back({name, -1, EndSession});
}
