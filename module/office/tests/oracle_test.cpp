// There is no Oracle server here, so the year is run in Oracle's dialect on the embedded database. Each statement is
// searched for words that only SQL Server knows, and is then translated back for the embedded database. This shows only
// that the statements say the same, not that Oracle accepts them.

#include <gtest/gtest.h>

#include <QRegularExpression>

#include "framework/data/connection_helpers.h"
#include "framework/foundation/library_slots.h"
#include "module/office/tests/office.h"
#include "tests/support/printers.h"

namespace {

// The dot also matches line breaks, so a rule can span a statement of several lines.
QRegularExpression Pattern(const char* text) {
    return QRegularExpression(QString::fromLatin1(text), QRegularExpression::CaseInsensitiveOption |
                                                             QRegularExpression::DotMatchesEverythingOption);
}

// Returns the first such word, or an empty text. Quoted texts are emptied first, so 'TOP' as a
// value isn't reported. Names of functions count just before a parenthesis: MONTH(X) is found, a
// column MONTH is not.
QString FindSqlServerWord(QString text) {
    static const QRegularExpression quoted = Pattern("'[^']*'");
    static const QRegularExpression words = Pattern(
        R"(\b(ISNULL|GETDATE|DATEADD|DATEDIFF|DATEPART|CONVERT|LEN|LEFT|RIGHT|SUBSTRING|CHARINDEX|STR|IIF|DAY|)"
        R"(MONTH|YEAR|NEWID|SCOPE_IDENTITY)\s*\(|\b(TOP|NOLOCK|UPDLOCK|EXEC|ROWCOUNT|APPLY)\b|\b(DBO|SYS)\.|\.\.|[#@[])");
    return words.match(text.replace(quoted, u"''"_s)).captured();
}

QString TranslateToSqlServer(QString text) {
    // The rules run in this order, each on the result of those before it. NVL(A,0)||CHR(0) becomes
    // ISNULL(A,0)+''. A query limited by ROWNUM <= 5 is put between SET ROWCOUNT 5 and SET
    // ROWCOUNT 0, so that the limit doesn't reach later statements. For SIFRECOZ, (?2) repeats the
    // group in parentheses within itself and so finds the matching end of nested calls.
    static const std::vector<std::pair<QRegularExpression, QString>> rules = [] {
        std::vector<std::pair<QRegularExpression, QString>> made;
        for (const auto& [oracle, sqlServer] : std::initializer_list<std::pair<const char*, const char*>>{
                 {R"(\bNVL\()", "ISNULL("},
                 {R"(\bCHR\(0\))", "''"},
                 {R"(\|\|)", "+"},
                 {R"( FROM DUAL\b| NULLS (FIRST|LAST)| FOR UPDATE\b|ROWNUM<2 AND| AND ROWNUM=1)", " "},
                 {R"(\bSYSDATE\b)", "GETDATE()"},
                 {R"(\bZELVAR\.(?=\w))", "ZELVAR.."},
                 {R"(TO_CHAR\(([\w.]+),'MM'\))", "MONTH(\\1)"},
                 {R"(TO_CHAR\(([\w.]+),'YYYY'\))", "YEAR(\\1)"},
                 {R"(ADD_MONTHS\(([\w.]+),(-?\d+)\))", "DATEADD(MONTH,\\2,\\1)"},
                 {R"(TO_NUMBER\((SIFRECOZ(\((?:[^()]|(?2))*\)))\))", "CAST(DBO.\\1 AS DECIMAL(28,8))"},
                 {R"(^SELECT [^()]*FROM \((.*)\) WHERE ROWNUM <= (\d+)$)", "SET ROWCOUNT \\2 \\1 SET ROWCOUNT 0"},
                 {R"(XMLTYPE\(('(?:[^']|'')*')\))", "\\1"},
                 {R"((?<=BEGIN|;)\s+(ZSP_\w+|GUNAYARLA)\s*(?:\(((?:'[^']*'|[^;'])*)\))?\s*;)", " EXEC \\1 \\2;"},
                 {R"(MERGE INTO (\w+) N USING (\([^;]*\)) O ON (\([^;]*\)) WHEN MATCHED THEN UPDATE (SET [^;]*))",
                  "UPDATE N \\4 FROM \\1 N INNER JOIN \\2 O ON \\3"},
             })
            made.emplace_back(Pattern(oracle), QString::fromLatin1(sqlServer));
        return made;
    }();
    // The rule for ROWNUM <= is tied to the start and end of the text, where blanks would keep it
    // from matching.
    text = text.trimmed();
    for (const auto& [oracle, sqlServer] : rules) text.replace(oracle, sqlServer);
    return text;
}

// Owns the embedded driver. Execute alone does something of its own; the other calls are passed
// on.
class OracleStandIn : public SqlDriver {
public:
    explicit OracleStandIn(std::unique_ptr<SqlDriver> embedded) : embedded_(std::move(embedded)) {}

    std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters) override {
        // Must look at the text before translation, which itself brings in words like ISNULL. A
        // find fails the test, but the statement still runs, so that one pass can report several.
        EXPECT_EQ(FindSqlServerWord(text), QString()) << text.toStdString();
        return embedded_->Execute(TranslateToSqlServer(text), parameters);
    }
    qint64 RowsAffected() const override { return embedded_->RowsAffected(); }
    void Begin() override { embedded_->Begin(); }
    void Commit() override { embedded_->Commit(); }
    void RollBack() override { embedded_->RollBack(); }
    bool InTransaction() const override { return embedded_->InTransaction(); }
    void SetCommandTimeout(int seconds) override { embedded_->SetCommandTimeout(seconds); }
    void Cancel() override { embedded_->Cancel(); }

private:
    const std::unique_ptr<SqlDriver> embedded_;
};

class OfficeOnOracle : public Office {
public:
    // The base class has already filled the databases and logged in with the dialect of SQL
    // Server. That clerk must go first, and the new one may come only when the provider, the
    // library and Dialect are in place.
    OfficeOnOracle() {
        LogOut();
        // This name is how the provider below tells the books from the payroll.
        Connect(PayrollFile)->Execute(u"UPDATE TBLKODPRM SET ENTEGRE_DB_USERNAME = 'MUHASEBE'"_s);
        SqlDrivers::Register(u"OracleStandIn"_s, [this](const ConnectionSettings& settings) {
            const bool isBooks = settings.Value(u"User ID") == u"MUHASEBE";
            return std::make_unique<OracleStandIn>(Connect(isBooks ? BooksFile : PayrollFile));
        });
        connections_.emplace(u"ZelDBXC.DLL"_s)
            .Export<GetZelvarDbxExport>(
                "GetZelvarDBX", [](TDataBaseType, QString, QString, QString, QString user, QString, QString) {
                    return DbxSettings{.ConnectionString = u"Provider=OracleStandIn;User ID="_s + user};
                });
        // The first session ran before the library was offered, so the slot is emptied ahead of
        // the new log-in.
        FreeGeneralDll(ConnectionLibrarySlot);
        Dialect = dtOracle;
        LogIn(Company());
    }
    // The registered function holds `this` and has to be withdrawn before the object ends. The
    // clerk goes first, as its connections come from that provider; the folder is deleted later,
    // by the base class.
    ~OfficeOnOracle() override {
        LogOut();
        connections_.reset();
        FreeGeneralDll(ConnectionLibrarySlot);
        SqlDrivers::Register(u"OracleStandIn"_s, nullptr);
    }

private:
    std::optional<OfferedLibrary> connections_;
};

// The temporary lives to the end of the statement, so its destructor withdraws the provider after
// the whole year has passed.
TEST(Oracle, YearNeedsNoSqlServerWords) { OfficeOnOracle().PassYear(); }

}  // namespace
