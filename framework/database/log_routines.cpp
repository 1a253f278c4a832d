#include "framework/database/routines.h"
#include "platform/runtime/clock.h"

namespace {

using Arguments = std::span<const Variant>;

// ZSP_INTERNALLOGISLE(operation, kind, document, unused, session information) logs an operation.
std::unique_ptr<SqlRows> LogOperation(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    driver.Execute(u"INSERT INTO ZELISLEMLOG (TARIH, ISLEM, BELGE, BILGI) VALUES (?, ?, ?, ?)"_s,
                   std::vector<Variant>{DateToIso(Now()), a[0], a[2], a[4]});
    return nullptr;
}

// ZSP_EXCEPTIONLOG(branch, module, program, user, login, computer, library, version, message) logs an error.
std::unique_ptr<SqlRows> LogException(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    std::vector<Variant> values = {DateToIso(Now())};
    values.insert(values.end(), a.begin(), a.end());
    driver.Execute(
        u"INSERT INTO ZELHATALOG (TARIH, SUBE, MODUL_NO, PROGRAM_NO, KULLANICI_NO, OTURUM, BILGISAYAR, "
        "KUTUPHANE, SURUM, MESAJ) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
        values);
    return nullptr;
}

}  // namespace

void AddLogRoutines(DatabaseDefinition& company) {
    company.procedures.push_back({u"ZSP_INTERNALLOGISLE"_s, 5, LogOperation});
    company.procedures.push_back({u"ZSP_EXCEPTIONLOG"_s, 9, LogException});
    const auto doNothing = [](Arguments, SqlDriver&, EmbeddedReader&) { return std::unique_ptr<SqlRows>(); };
    // Nearly every writing statement calls this first. On a server it tells the change log who writes; here it does
    // nothing.
    company.procedures.push_back({u"ZSP_SETQUERYINFO"_s, -1, doNothing});
    // On a server this rebuilds the indexes after a large import; here it does nothing.
    company.procedures.push_back({u"ZSP_INDEXMAINTANCE"_s, -1, doNothing});
}
