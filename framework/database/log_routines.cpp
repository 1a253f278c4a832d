#include "framework/database/routines.h"
#include "platform/runtime/clock.h"

namespace {

using Arguments = std::span<const Variant>;

// ZSP_INTERNALLOGISLE(operation, kind, document, nothing, who and where).
std::unique_ptr<SqlRows> LogOperation(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    driver.Execute(u"INSERT INTO ZELISLEMLOG (TARIH, ISLEM, BELGE, BILGI) VALUES (?, ?, ?, ?)"_s,
                   std::vector<Variant>{DateToIso(Now()), a[0], a[2], a[4]});
    return nullptr;
}

// ZSP_EXCEPTIONLOG(branch, module, program, user, login, computer, library, version, message).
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
    // Stands before nearly every statement that writes and tells a server's own change log who does it.
    company.procedures.push_back({u"ZSP_SETQUERYINFO"_s, -1, doNothing});
    // Renews a server's indexes after a large import.
    company.procedures.push_back({u"ZSP_INDEXMAINTANCE"_s, -1, doNothing});
}
