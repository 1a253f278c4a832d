#include "framework/product_lines/e_defter.h"

#include "framework/data/sql.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/product_lines/general_session.h"
#include "framework/product_lines/muh_xquery.h"

namespace {

std::optional<TBFormMasPrm> settings;
QString settingsDatabase;

QString CompanyDatabase() { return IsSqlServer() ? Session().DataBaseName() : Session().DB_UserName(); }

}  // namespace

TBFormMasPrm::TBFormMasPrm() {
    if (Session().ZelvarPrg() != npProf) return;
    TMuhXQuery row(std::nullopt);
    row.Find(u"SELECT EDEFTERBELGEKONTROL, MKHDONEMBAS, MKHDONEMBIT FROM BFORMMAS"_s);
    EDefterBelgelerKontrolEdilsin = row.LetterOf(u"EDEFTERBELGEKONTROL") == u'E';
    BasTarih = row.DateOf(u"MKHDONEMBAS");
    BitTarih = row.DateOf(u"MKHDONEMBIT");
    DictModProgs = {{12, 4}, {11, 2}};
}

const TBFormMasPrm& GetBFormMasPrm() {
    if (!settings || settingsDatabase != CompanyDatabase()) settings.emplace();
    settingsDatabase = CompanyDatabase();
    return *settings;
}

void FreeEDefterObjects() { settings.reset(); }

bool IsEDefterDateOpen(TDateTime date) {
    const TG_VClass* session = GeneralSession();
    if (!session || session->ZelvarPrg() != npProf || !GetBFormMasPrm().EDefterBelgelerKontrolEdilsin) return true;
    const DateParts day = DecodeDate(date);
    QString closing =
        Sql(u"SELECT SUBE_KODU FROM %1 WHERE ((%2 <= YIL_KODU) AND (%3 <= AY_KODU)) AND ISLETME_KODU = %4 "
            "AND SIRKET = %5",
            Raw(GetCrossDBTableName(u"ZELVAR"_s, u"TBLEDEFTER"_s)), day.year, day.month, session->Isletme_Kodu(),
            CompanyDatabase());
    // The ledger of another branch closes the month, too, unless it excludes other branches.
    if (session->SubeliMuhasebe())
        closing +=
            Sql(u" AND (SUBE_KODU = %1 OR %2(SUBELERDAHIL, 1) <> 0)", session->Zelvar_Sube(), Raw(GetIsNullFunc()));
    return !HasRow(closing);
}

void RequireEDefterDateOpen(TDateTime date) {
    constexpr int closedMonth = -6312;
    if (IsEDefterDateOpen(date)) return;
    const int month = LocalizationConvert::GetLocalMonthFromDateTime(date).toInt();
    RaiseWarning(FormatText(GetTextById(closedMonth), {QString::number(month)}));
}
