// The data that the payroll session reads from its database, and what it registers there.

#include <QScopeGuard>

#include "framework/data/connection_table.h"
#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/versions.h"
#include "framework/foundation/zdi_programs.h"
#include "framework/services/program_parameters.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "platform/workbook/header_sections.h"

QString CompanyHeaderText;

namespace {

QString TextOf(const TDataSet& row, QStringView column) { return row.FieldByName(column)->AsString(); }
int NumberOf(const TDataSet& row, QStringView column) { return int(row.FieldByName(column)->AsInteger()); }
// An empty column counts as 'H', so an unfilled yes/no setting is off.
QChar CharOf(const TDataSet& row, QStringView column) { return FirstCharOr(TextOf(row, column), u'H'); }
bool IsYes(const TDataSet& row, QStringView column) { return CharOf(row, column) == u'E'; }

char YesNo(bool value) { return value ? 'E' : 'H'; }

void CallProcedure(TXQuery& query, const QString& procedure, const QString& arguments = {}) {
    const bool oracle = Session().DataBaseType() == dtOracle;
    // Oracle takes parentheses only around arguments that exist: "BEGIN P(1,2); END;" or "BEGIN P;
    // END;". Elsewhere the same calls become "EXEC P 1,2" and "EXEC P".
    const QString list = oracle && !arguments.isEmpty() ? u'(' + arguments + u')' : arguments;
    query.Execute(oracle ? u"BEGIN "_s + procedure + list + u"; END;"_s
                         : (u"EXEC "_s + procedure + u' ' + arguments).trimmed());
}

bool IsKeptOutOfAnyCompany(int user) {
    // Finds companies that have rows for some user but none for this one. If the user has rows for
    // companies 1 and 2, company 3 counts only when another user has a row for it; a company
    // without any user rows keeps nobody out.
    return HasRow(
        Sql(u"SELECT ISYERI FROM TBLKULLANP WHERE ISYERI IN (SELECT ISYERI FROM TBLSIRKET) AND ISYERI NOT IN "
            "(SELECT ISYERI FROM TBLKULLANP WHERE KULLANICI_NO=%1)",
            user));
}

// Locking, releasing and testing must all use this name. It contains the company code, so clerks
// of different companies don't block each other.
QString LockNameOf(const QString& company) { return u"PERLOGIN"_s + company; }

}  // namespace

// --- The company's settings ---

void TPG_VClass::ParamDoldur(TXQuery& Param_Q) {
    // Set back first and set to true as the last step, so an exception anywhere between leaves the
    // settings marked as not loaded.
    paramLoaded_ = false;
    DefaultDBValues().SetText(u"ISYERI="_s + isYeri_ + u"\r\nISLETME_KODU="_s + QString::number(Isletme_Kodu));
    Param_Q.SetLog(false);
    // The order of the reading steps matters. SetCurrencyNames needs the year from ReadCompany and
    // the names from ReadSettings, and ReadLogSettings must follow ReadSettings because it
    // replaces the log setting taken from LOGTUT.
    ReadCompany(Param_Q);
    if (const auto parameters = PrgParam()) parameters->LoadPrgItems();
    SetEnt_Kayit_Tar(Today());
    ReadSettings(Param_Q);
    SetCurrencyNames();
    ReadLogSettings(Param_Q);
    SetZelvarSMSAcik(ZelPrgParams(piSMS).GetParam(u"SMSACIK"_s) == u"E");
    SetIslTipBazHesKodDegisim(false);
    paramLoaded_ = true;
}

void TPG_VClass::ReadCompany(TXQuery& query) {
    // A company without a row keeps the name, year and MerkezMi that the session had before.
    if (!query.RecSQL(Sql(u"select * from TBLsirket where (ISYERI = %1)", isYeri_))) return;
    SetSirk_Adi(TextOf(query, u"UNVAN"));
    SetSirketYili(NumberOf(query, u"SIMDIKIYIL"));
    // A head office sees the employees of all companies, so a user who is kept out of any company doesn't get this
    // view.
    MerkezMi = IsYes(query, u"MERKEZ") && (AdminMi() || !IsKeptOutOfAnyCompany(Zelvar_User()));
}

void TPG_VClass::ReadSettings(TXQuery& query) {
    const bool hasRow = query.RecSQL(Sql(u"Select * from tblkodprm where (ISYERI = %1)", isYeri_));
    // Without a row these settings keep their former values. Only the two settings after this
    // block can still change then.
    if (hasRow) {
        SetLog_Tutulacak(CharOf(query, u"LOGTUT"));
        SetEnterSupport(CharOf(query, u"ENTER_SUPPORT"));
        SetMessageBeep(IsYes(query, u"SESLIUYARI"));
        SetFocusColor(NumberOf(query, u"AKTIFRENK"));
        SetProje_Uygulamasi(CharOf(query, u"PROJEUYGULAMASI"));
        SetEPosta_Uygulamasi(CharOf(query, u"EPOSTAVAR"));
        SetSMTPServerName(TextOf(query, u"SMTPSNAME"));
        SetSMTPUserName(TextOf(query, u"SMTPUNAME"));
        SetSMTPUserPassword(UnscrambleText(TextOf(query, u"SMTPUPWD")));
        SetZFDVarMi(IsYes(query, u"FORMBAZIGUVENLIK"));
        SetZDIVarMi(IsYes(query, u"YEDEK5"));
        // An empty column reads as 'H' and gives the default; an unknown letter leaves the type
        // unchanged.
        switch (CharOf(query, u"HIZLIREHBERKULLAN").unicode()) {
            case u'D': SetLookUpType(lutLikeDOS); break;
            case u'E': SetLookUpType(lutNoSort); break;
            case u'H': SetLookUpType(lutDefault); break;
            default: break;
        }
        // Databases of older versions may lack the following columns.
        SetScriptSystemEnabled(ZelvarPrgId() == 0 && query.FindField(u"SCRIPTSYSTEM") &&
                               TextOf(query, u"SCRIPTSYSTEM") == u"E");
        // This one column stands for both: if it exists, ONDALIKPARABR is read without a check of
        // its own. Otherwise both names are emptied, which lets SetCurrencyNames choose them.
        const bool namesCurrency = query.FindField(u"TAMSAYIPARABR");
        SetTamSayiParaBr(namesCurrency ? TextOf(query, u"TAMSAYIPARABR") : QString());
        SetOndalikParaBr(namesCurrency ? TextOf(query, u"ONDALIKPARABR") : QString());
        // The three settings stand or fall together: if one column is missing or the approved
        // version is below 5.0.2, all three are off.
        const bool accounting = OnayliVer().IsAtLeast(5, 0, 2) && query.FindField(u"MUHENTEG") &&
                                query.FindField(u"MUHCEVRIMICI") && query.FindField(u"MUHTERSKAYIT");
        SetMuhEnteg(accounting && NumberOf(query, u"MUHENTEG") == 1);
        SetMuhCevrimIci(accounting && NumberOf(query, u"MUHCEVRIMICI") == 1);
        SetMuhTersKayit(accounting && NumberOf(query, u"MUHTERSKAYIT") == 1);
    }
    // Overrides what the row said, so it must come after the block above.
    if (ZelvarPrgId() == 2) SetProje_Uygulamasi(u'H');
    const bool hasSecurity = hasRow && ZelvarPrgId() <= 1;
    // The query still stands on the row read at the top. Lower case is accepted here, and without
    // a row or for a ZelvarPrgId above 1 the value is 'H'.
    SetIleriGuvenlikSistemi(hasSecurity ? CharOf(query, u"ILERIGUVENLIKSISTEMI").toUpper() : QChar(u'H'));
}

// Sets the names of the currency's units, as in "1.234 TL 56 Kr".
void TPG_VClass::SetCurrencyNames() {
    const auto name = [this](const QString& whole, const QString& fraction) {
        SetTamSayiParaBr(whole);
        SetOndalikParaBr(fraction);
    };
    // Before version 3.0.10 the names depend on YTLSirket alone and replace any names already set.
    // The old lira gets no name for its fraction.
    if (!OnayliVer().IsAtLeast(3, 0, 10)) return YTLSirket() ? name(u"YTL"_s, u"YKr"_s) : name(u"TL"_s, {});
    // Names from the company's own row take precedence over the parameters and the defaults below.
    if (!TamSayiParaBr().trimmed().isEmpty()) return;
    const QString group = u"MIRVALEN"_s;
    const QString whole = u"TAMSAYIPARABR"_s;
    const QString fraction = u"ONDALIKPARABR"_s;
    // The parameters count only when both are set and the year is after 2005. So 2006 takes them,
    // 2004 gives TL and Kr, and 2005 gives YTL and YKr even if they are set.
    if (ReadPrgParamFlag(group, whole) && ReadPrgParamFlag(group, fraction) && SirketYili() > 2005)
        name(ReadPrgParamText(group, whole).trimmed(), ReadPrgParamText(group, fraction).trimmed());
    else if (SirketYili() < 2005)
        name(u"TL"_s, u"Kr"_s);
    else
        name(u"YTL"_s, u"YKr"_s);
}

void TPG_VClass::ReadLogSettings(TXQuery& query) {
    // Here nothing is read from TBLLOGPARAM, and OldLogRec stays as it was.
    if (ZelvarPrgId() == 2) {
        SetLog_Tutulacak(u'H');
        SetRapLogYazilsin(false);
        return;
    }
    const bool found = query.RecSQL(TXQuery::SQLWithNoLock(
        u"SELECT LOGTUTULSUN, RAPLOGAYAZILSIN, DUZELTESKITUT FROM TBLLOGPARAM WHERE "_s + WhereXValue()));
    // These columns hold "1" for yes, not 'E' as the company's settings do. If there is no row,
    // all three are off, even when LOGTUT had switched the log on.
    const auto isOn = [&](QStringView column) { return found && TextOf(query, column) == u"1"; };
    SetLog_Tutulacak(isOn(u"LOGTUTULSUN") ? u'E' : u'H');
    SetOldLogRec(isOn(u"DUZELTESKITUT") ? u'E' : u'H');
    SetRapLogYazilsin(isOn(u"RAPLOGAYAZILSIN"));
}

// --- Registering the session in the databases ---

void UpdateDbSessionRow(const QString& userName, const TPG_VClass& session, TXQuery& query, bool headOffice,
                        bool clearReserve) {
    TXQuery unit(nullptr);
    unit.RecSQL(u"SELECT C_YEDEK3,C_YEDEK4 FROM TBLISLETMELER WHERE ISLETME_KODU = "_s +
                QString::number(session.Isletme_Kodu));
    const QString reserve3 = clearReserve ? u"0"_s : TextOf(unit, u"C_YEDEK3");
    // The procedure gets its arguments by position, so their order here must match its parameters.
    CallProcedure(
        query, u"ZSP_FRZELSESGUNCELLE"_s,
        Sql(u"%1,%2,%3,%4,%5,%6,%7,%8,%9,%10,%11,%12", session.Zelvar_User(), userName, session.IsYeri(),
            session.Isletme_Kodu, session.Log_Tutulacak(), session.IleriGuvenlikSistemi(), session.Zelvar_UserGrp(),
            YesNo(session.WorkPlaceVarMi()), YesNo(headOffice), GetZelDbSifre(), reserve3, TextOf(unit, u"C_YEDEK4")));
}

void DeleteDbSessionRows(TXQuery& query) {
    if (Session().DataBaseType() != dtOracle) CallProcedure(query, u"ZSP_PERZELSESSIL"_s);
    CallProcedure(query, u"ZSP_ZELSESSIL"_s);
}

void TPG_VClass::RegisterInAccounting(bool update, const QString& userName) {
    TXQuery own(nullptr);
    // The join adds the branch code from tblsirket to the company's parameters. Without a row
    // there is nothing to register.
    if (!own.RecSQL(Sql(u"SELECT TBLKODPRM.*,sube_kodu FROM TBLKODPRM,tblsirket WHERE "
                        "tblkodprm.ISYERI=tblsirket.isyeri and tblkodprm.ISYERI=%1",
                        isYeri_)))
        return;
    const QString database = TextOf(own, u"ENTEGRE_DB_NAME");
    // A company without an accounting database, or with ZELOPENX set, is passed over silently.
    if (database.trimmed().isEmpty() || ReadPrgParamFlag(u"ENTEGRASYON"_s, u"ZELOPENX"_s)) return;

    TXQuery accounting(nullptr);
    accounting.DDLStatement = true;
    accounting.SwitchMultiLogin(ZelvarPrg(), DataBaseType(), database, TextOf(own, u"ENTEGRE_DB_USERNAME"),
                                UnscrambleText(TextOf(own, u"ENTEGRE_DB_PASSWORD")));
    // Stands before the try block on purpose of order: a failed connection reaches
    // ZelSessionAyarla and becomes a warning, while errors after connecting are ignored.
    accounting.OpenForTestConnection();
    try {
        if (!update) return CallProcedure(accounting, u"ZSP_ZELSESSIL"_s);
        TXQuery branch(nullptr);
        // The branch table is in the accounting database, so this query needs the same login as
        // the one above.
        branch.SwitchMultiLogin(ZelvarPrg(), DataBaseType(), database, accounting.UserName(), accounting.PassWord());
        branch.RecSQL(u"SELECT * FROM TBLSUBELER WHERE SUBE_KODU="_s + QString::number(NumberOf(own, u"SUBE_KODU")));
        QString headOffice = TextOf(branch, u"MERKEZMI");
        // Oracle treats an empty string as null, so a missing value is passed as 'H'.
        if (DataBaseType() == dtOracle && headOffice.trimmed().isEmpty()) headOffice = u"H"_s;
        // Accounting knows the session by the business and branch codes of its own TBLSUBELER row,
        // not by the payroll's company code.
        CallProcedure(
            accounting, u"ZSP_FRZELSESGUNCELLE"_s,
            Sql(u"%1,%2,%3,%4,%5,%6,%7,%8,%9,0,0,'H',%10", Zelvar_User(), userName, NumberOf(branch, u"ISLETME_KODU"),
                NumberOf(branch, u"SUBE_KODU"), headOffice, Log_Tutulacak(), IleriGuvenlikSistemi(), Zelvar_UserGrp(),
                YesNo(WorkPlaceVarMi()), GetZelDbSifre()));
    } catch (const Exception&) {
        // An accounting database of another version has no such list of sessions. Payroll works without it.
    }
}

void TPG_VClass::ZelSessionAyarla(bool Guncelle, bool TicariAyar) {
    // UpdateDbSessionRow and RegisterInAccounting both expect the name in scrambled form.
    const QString userName = ScrambledUserName(Zelvar_User_Name());
    try {
        // Accounting comes first: if its connection fails, the payroll's own session row isn't
        // touched.
        if (TicariAyar) RegisterInAccounting(Guncelle, userName);
        TXQuery query(nullptr);
        query.DDLStatement = true;
        if (Guncelle)
            UpdateDbSessionRow(userName, *this, query, MerkezMi, false);
        else
            DeleteDbSessionRows(query);
    } catch (const Exception& error) {
        RaiseWarning(u"Veritabanı bilgilerini kontrol ediniz.\r\n"_s + error.Message());
    }
}

// --- Whether other clerks work in the company ---

bool TPG_VClass::IsOnSqlServer() const { return DataBaseType() == dtMsSQL && !DB_HostName().isEmpty(); }

// The lock has a connection of its own and ends with it, whatever the cause. A list in a temporary table would
// disappear with the clerk who created it, and the other clerks' rows with it.
void TPG_VClass::LockCompany() {
    // Ends an earlier lock first, so the session holds one at most, also after a change of
    // company.
    FreeCompany();
    companyLock_ = CreateDBXConnection(false, SessionLogin());
    // Shared locks don't exclude each other, so many clerks can hold this one at once, but a
    // single holder prevents the exclusive lock that WorksAlone tests for. 'Session' ties it to
    // the connection instead of a transaction.
    companyLock_->Execute(Sql(u"EXEC sp_getapplock %1,'Shared','Session'", LockNameOf(isYeri_)));
}

void TPG_VClass::FreeCompany() {
    // Moving the connection to a local variable empties companyLock_ at once and closes the
    // connection on return, even when the release below fails.
    const std::unique_ptr<TADOConnection> ending = std::move(companyLock_);
    if (!ending) return;
    try {
        // Released explicitly, since the server may take a moment to notice that a connection has ended.
        ending->Execute(Sql(u"EXEC sp_releaseapplock %1,'Session'", LockNameOf(isYeri_)));
    } catch (const Exception&) {
        // The network has ended the connection before, or the lock was another company's.
    }
}

void TPG_VClass::personelLoginInsert(bool Guncelle, TXQuery& FQ) {
    const QString entry = GetValueState() + u',' + QString::number(Zelvar_User());
    try {
        // With the lock, neither FQ nor the entry is used.
        if (IsOnSqlServer()) return Guncelle ? LockCompany() : FreeCompany();
        if (DataBaseType() == dtMsSQL) {
            // The process's own row goes first, so repeated calls leave one row, and signing off
            // is this deletion alone.
            FQ.Execute(u"DELETE FROM ##PERLOGIN WHERE PROCESSID = DBO.ZELPROCESSID()"_s);
            if (Guncelle) FQ.Execute(u"INSERT INTO ##PERLOGIN VALUES(DBO.ZELPROCESSID(),"_s + entry + u')');
        }
        if (DataBaseType() != dtOracle) return;
        // Also deletes old rows of clients that ended without signing off.
        FQ.Execute(u"DELETE FROM PERLOGIN WHERE PROCESSID=ZELPROCESSID"_s +
                   (Guncelle ? u" OR TARIH < SYSDATE - 7"_s : QString()));
        if (Guncelle) FQ.Execute(u"INSERT INTO PERLOGIN VALUES(ZELPROCESSID,"_s + entry + u",SYSDATE)"_s);
    } catch (const Exception& error) {
        // The error is shown but not passed on, so the caller continues without being registered.
        ShowMessageBox(error.Message(), InformationMessage);
    }
}

bool TPG_VClass::WorksAlone() {
    TXQuery others(nullptr);
    if (IsOnSqlServer()) {
        FreeCompany();  // or this clerk's own lock might count
        // Runs on every way out, after the test has its result, and takes the lock again. The
        // clerk is therefore registered after this call even if he wasn't before. The guard uses
        // the query above, which must be declared before it.
        const auto again = qScopeGuard([&] { personelLoginInsert(true, others); });
        // APPLOCK_TEST gives 1 if an exclusive lock could be granted now, which means that no
        // other connection holds the shared one. Only then does the query return a row, and the
        // clerk works alone.
        return others.RecSQL(
            Sql(u"SELECT 1 YALNIZ WHERE APPLOCK_TEST('public',%1,'Exclusive','Session')=1", LockNameOf(isYeri_)));
    }
    try {
        // Here a row means company: the process's own row is left out, and any other one makes the
        // result false. On Oracle only rows of the last day count, so what a crashed client left
        // behind stops mattering after a day, although it is deleted only after seven.
        return !others.RecSQL(
            DataBaseType() == dtMsSQL
                ? Sql(u"SELECT * FROM ##PERLOGIN WHERE ISYERI = %1 AND PROCESSID<>DBO.ZELPROCESSID()", isYeri_)
                : Sql(u"SELECT * FROM PERLOGIN WHERE ISYERI = %1 AND PROCESSID<>ZELPROCESSID AND (TARIH BETWEEN "
                      "(SYSDATE-1) AND SYSDATE)",
                      isYeri_));
    } catch (const Exception&) {
        return true;  // the database has no list of clerks
    }
}

// --- Programs that the company has put together itself ---

void TPG_VClass::FillZDIPrograms() {
    constexpr int longest = 50;
    TBasisClass::FillZDIPrograms();
    TZDIPrgObj& programs = *ZDIProgramObj();
    // Emptied before the query, so a company without a row in ZDIBAGLANTI ends with no programs
    // and CheckZDI(true) is false.
    programs.Clear();
    TXQuery query(nullptr);
    if (!query.RecSQL(Sql(u"SELECT * FROM ZDIBAGLANTI\r\nWHERE ISYERI = %1 ORDER BY ISYERI DESC", isYeri_))) return;
    programs.ZDISirketAdi = TextOf(query, u"ZDISIRKETADI").left(longest);
    programs.OrtakBaglanti = NumberOf(query, u"ORTAKBAG") == 1;
    // With a common connection all users share the name and password in this row. Otherwise each
    // works under his own.
    if (programs.OrtakBaglanti) {
        programs.OrtakKulAdi = PlainUserName(TextOf(query, u"ZDIKULADI")).left(longest);
    } else {
        programs.OrtakKulAdi = Zelvar_User_Name().left(longest);
        // This reuses the query, so the columns of ZDIBAGLANTI must be read before. The password
        // is renamed to ZDIKULSIFRE so that the line after the branches finds it under one name in
        // both cases.
        query.RecSQL(u"SELECT SIFRE ZDIKULSIFRE FROM TBLKULLANP WHERE "_s + TblWhrFN() + u" = "_s + GetValueState() +
                     u" AND KULLANICI_NO = "_s + QString::number(Zelvar_User()));
    }
    programs.OrtakKulSifre = PlainUserPassword(TextOf(query, u"ZDIKULSIFRE")).left(50);

    // The search uses the company name as already cut to 50 characters. The table name goes in as
    // Raw, since it is part of the statement and not a value.
    query.RecSQL(Sql(u"SELECT * FROM %1 WHERE PAKETNO = %2 AND ZDISIRKET = %3 ORDER BY PROGNO",
                     Raw(GetCrossDBTableName(u"ZELVAR"_s, u"ZDINESNELERI"_s)), GetZDIPaketNo(), programs.ZDISirketAdi));
    for (; !query.Eof(); query.Next())
        programs.Add({.ModulNo = NumberOf(query, u"KULLANILACAKMODNO"),
                      .ProgNo = NumberOf(query, u"PROGNO"),
                      .GrupAdi = TextOf(query, u"GRUPADI").left(longest),
                      .NesneTipi = SameName(TextOf(query, u"NESNETIPI"), u"E") ? zntEkran : zntRehber,
                      .NesneKod = TextOf(query, u"NESNEKOD").left(8),
                      .Baslik = TextOf(query, u"BASLIK").left(longest)});
}

// --- Reports ---

void BuildCompanyHeaderText(const TDataSet& company) {
    // The "&" in a name such as "Ak&Can" must not be read as a code of the header.
    const auto text = [&company](QStringView column) { return HeaderSections::EscapeCodes(TextOf(company, column)); };
    const auto caption = [](int textNo) { return PayrollText(textNo) + u": "_s; };
    const auto words = [&text](std::initializer_list<QStringView> columns) {
        QStringList values;
        for (const QStringView column : columns) values.append(text(column));
        // An empty column still leaves its blank, so a missing street gives two blanks in a row.
        return values.join(u' ');
    };
    const QString headOffice = text(u"ISYERIMERKEZI");
    // "&L" puts the whole text in the left section of the header. The SSK_ columns are joined
    // without blanks into one number, with SSK_IL cut to 3 characters and SSK_ILCE and SSK_NO to
    // 2. The registry number in the fourth line is used only when MERSISNO is empty.
    const QStringList lines = {
        u"&L"_s + caption(1100) + text(u"UNVAN") + u" ("_s + text(u"WEB") + u')',
        headOffice.isEmpty() ? caption(155) + words({u"CADDE", u"SOKAK", u"KAPINO", u"ILCE", u"IL"})
                             : u"İş.Merkezi: "_s + headOffice,
        caption(244) + text(u"SSK_SEKTOR") + text(u"SSK_MESLEK") + text(u"SSK_SUBE") + text(u"SSK_DOSYANO") +
            text(u"SSK_IL").left(3) + text(u"SSK_ILCE").left(2) + text(u"SSK_NO").left(2),
        text(u"MERSISNO").isEmpty() ? u"Vergi D./No/Tic.Sic.No: "_s + words({u"V_DAIRE", u"V_HESAPNO", u"TICARETSICNO"})
                                    : u"Vergi D./No/Mersis No: "_s + words({u"V_DAIRE", u"V_HESAPNO", u"MERSISNO"}),
        caption(576) + text(u"SIMDIKIAY") + u'/' + text(u"SIMDIKIYIL"),
    };
    // One text serves the whole process, not each thread, so the last call decides whose company
    // heads the reports.
    CompanyHeaderText = lines.join(u"\r\n") + u"\r\n"_s;
}
