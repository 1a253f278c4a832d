#include "framework/product_lines/e_defter.h"

#include "framework/data/sql.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/product_lines/general_session.h"
#include "framework/product_lines/muh_xquery.h"

namespace {

std::optional<TBFormMasPrm> settings;
QString settingsOf;

QString CompanyDatabase() { return IsSqlServer() ? Session().DataBaseName() : Session().DB_UserName(); }

struct LedgerKeeper {
    QString database;
    int unit = 0;
    int branch = 0;
    bool isByBranch = false;
};

QString ClosingLedgers(TDateTime date, const LedgerKeeper& keeper) {
    const DateParts day = DecodeDate(date);
    QString closing =
        Sql(u"SELECT SUBE_KODU FROM %1 WHERE ((%2 <= YIL_KODU) AND (%3 <= AY_KODU)) AND ISLETME_KODU = %4 "
            "AND SIRKET = %5",
            Raw(GetCrossDBTableName(u"ZELVAR"_s, u"TBLEDEFTER"_s)), day.year, day.month, keeper.unit, keeper.database);
    // Another branch's ledger closes the month too, unless it leaves the others out.
    if (keeper.isByBranch)
        closing += Sql(u" AND (SUBE_KODU = %1 OR %2(SUBELERDAHIL, 1) <> 0)", keeper.branch, Raw(GetIsNullFunc()));
    return closing;
}

void RefuseClosedMonth(TDateTime date) {
    constexpr int closedMonth = -6312;
    const int month = LocalizationConvert::GetLocalMonthFromDateTime(date).toInt();
    RaiseWarning(FormatText(GetTextById(closedMonth), {QString::number(month)}));
}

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
    if (!settings || settingsOf != CompanyDatabase()) settings.emplace();
    settingsOf = CompanyDatabase();
    return *settings;
}

void FreeEDefterObjects() { settings.reset(); }

bool IsEDefterDateOpen(TDateTime date) {
    const TG_VClass* session = GeneralSession();
    if (!session || session->ZelvarPrg() != npProf || !GetBFormMasPrm().EDefterBelgelerKontrolEdilsin) return true;
    return !HasRow(ClosingLedgers(
        date, {CompanyDatabase(), session->Isletme_Kodu(), session->Zelvar_Sube(), session->SubeliMuhasebe()}));
}

void RequireEDefterDateOpen(TDateTime date) {
    if (!IsEDefterDateOpen(date)) RefuseClosedMonth(date);
}

void RequireEDefterDateOpen(TDateTime date, const Connect_Rec& books, int branch) {
    TMuhXQuery row(books);
    row.Find(u"SELECT EDEFTERBELGEKONTROL FROM BFORMMAS"_s);
    if (row.LetterOf(u"EDEFTERBELGEKONTROL") != u'E') return;
    row.Find(
        Sql(u"SELECT S.ISLETME_KODU, P.YEDEK4 FROM TBLSUBELER S LEFT OUTER JOIN TBLMUHAPRM P ON P.ISLETME_KODU = "
            "S.ISLETME_KODU WHERE S.SUBE_KODU = %1",
            branch));
    const LedgerKeeper keeper{books.Db_Type == dtOracle ? books.Db_UserName : books.Db_Name,
                              row.NumberOf(u"ISLETME_KODU"), branch, row.LetterOf(u"YEDEK4") == u'E'};
    if (row.RecSQL(ClosingLedgers(date, keeper))) RefuseClosedMonth(date);
}
