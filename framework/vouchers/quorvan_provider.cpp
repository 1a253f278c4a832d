/*
 * Holds the steps shared by providers whose vouchers have a GUID. DoProcessOldRecord chooses
 * between reversal and replacement and leaves the work to the subclass, which can plan statements
 * with PlanCancellingStagedRows. Planned statements change nothing until CancelStagedRows runs
 * them, and SetProcessOld(false) drops them. Direct posting goes through WriteVoucherLine, which
 * adjusts the amounts, checks the date and then writes the ledger line and its document under the
 * same voucher and line number.
 */
#include "framework/vouchers/quorvan_provider.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/product_lines/e_defter.h"
#include "framework/services/parameter_cache.h"
#include "framework/vouchers/account_helpers.h"
#include "framework/vouchers/procedure_arguments.h"

QString VoucherId::LinesCondition() const {
    return Sql(u"YIL_KODU = %1 AND AY_KODU = %2 AND FISNO = %3", year, month, number);
}

// The same voucher as in LinesCondition, but for TBLMUHMAS, where the number is in MAS_FISNO.
QString VoucherId::MasterCondition() const {
    return Sql(u"YIL_KODU = %1 AND AY_KODU = %2 AND MAS_FISNO = %3", year, month, number);
}

TQuorvanARProvider::TQuorvanARProvider(const ProviderSetup& setup, const QString& table)
    : TBaseARProvider(setup, table), decimals_(GetUserDecimals(12, 4)) {
    LoadTotalMethod();
}

// With npProf the method comes from cached parameters and FDovizliMuhasebe stays empty. The
// letters then differ in ApplyTotalMethod, which keeps the amounts.
void TQuorvanARProvider::LoadTotalMethod() {
    if (Session().ZelvarPrg() == npProf) {
        if (const TXQuery* cached = OpenCachedParamQuery(PRM_MUHASEBE))
            FTopYontem = cached->FieldByName(u"YEDEK8")->AsString();
        return;
    }
    FDovizliMuhasebe = Session().Dovizli_Muhasebe();
    if (query_.Find(u"Select Yedek8 From Muhaprm"_s)) FTopYontem = query_.TextOf(u"YEDEK8");
}

void TQuorvanARProvider::DoProcessOldRecord(const QString& key) {
    const QString right = GetUserRightYedek4(Session().Zelvar_Modul(), Session().Zelvar_Program());
    // The user's right overrides the general setting in one direction each: H turns reversal off
    // where it is the rule, E turns it on where it is not. Any other value follows the setting.
    IsInverse = IsMuhTersKayit() ? right != u"H" : right == u"E";
    // Set before the call, because the subclass may switch it off again when it finds nothing to
    // undo.
    SetProcessOld(true);
    IsInverse ? DoReverseOldRecords(key) : DoReplaceOldRecords(key);
}

// Also includes rows that wait to replace a voucher. Otherwise two sets of such rows would be posted.
bool TQuorvanARProvider::PlanCancellingStagedRows(const QString& key, bool withTime) {
    const QString table = u"MUHAGEC"_s,
                  waiting = Sql(u"WHERE %1 AND KAYITTIPI IN (1,2,4,5)", Raw(KeyConditionInBranch(key)));
    if (!HasStagedRows(table, waiting)) return false;
    OldItemSQLList.append(CancelStagedRowsSql(table, waiting, withTime));
    return true;
}

// Leaves the list filled. It is emptied by SetProcessOld(false).
void TQuorvanARProvider::CancelStagedRows() {
    for (const QString& statement : OldItemSQLList) query_.Execute(statement);
}

// `false` also clears the planned statements, so that a failed batch leaves none for the next one.
void TQuorvanARProvider::SetProcessOld(bool value) {
    fProcessOld = value;
    if (!value) OldItemSQLList.clear();
}

bool TQuorvanARProvider::WriteVoucherLine(VoucherLine line) {
    ApplyTotalMethod(line);
    // Tested after ApplyTotalMethod, which can set the currency amounts to 0. A line that had
    // nothing but those is then left out.
    if (line.amount == 0 && line.currencyAmount == 0 && line.firmAmount == 0) return false;
    RequireEDefterDateOpen(line.date);
    // The project is kept only where projects are in use, and one of blanks counts as none.
    if (Session().Proje_Uygulamasi() != u'E' || line.project.trimmed().isEmpty()) line.project.clear();
    CallMuhfisProc(line);
    WriteDocument(line);
    return true;
}

// If the accounting totals in the firm's own currency, removes the line's second amount in that currency.
void TQuorvanARProvider::ApplyTotalMethod(VoucherLine& line) {
    QString& kind = FDovizliMuhasebe;
    QString& method = FTopYontem;
    if (line.key.startsWith(u"202")) {  // key of the fixed assets module
        kind = u"I"_s;
        method = u"H"_s;
    }
    const auto areBoth = [&](QStringView letter) { return kind == letter && method == letter; };
    // For accounts that are not stock accounts, method H makes the letters differ, so the test
    // below keeps their amounts.
    if (areBoth(u"E") || areBoth(u"I")) {
        if (!IsStockAccount(line.account, query_)) method = u"H"_s;
    } else if (kind == u"N") {
        // N is treated as B, so the amounts are removed only if the method is B as well.
        kind = u"B"_s;
    }
    if (!areBoth(u"B") && !areBoth(u"E") && !areBoth(u"I")) return;
    line.firmAmount = line.firmCurrency = 0;
    // A line in the firm's currency also loses its own currency amount, which would state the same
    // total again. A line in another currency keeps it and loses only the firm amount.
    if (line.currency == AccountData.FirmaDovTipi) line.currencyAmount = line.currency = 0;
}

// The procedure knows its arguments by position alone, so the spare ones must stay, with their
// types. Letters that were not set are sent as a blank.
void TQuorvanARProvider::CallMuhfisProc(const VoucherLine& l) {
    const auto letter = [](QChar value) { return value.isNull() ? QChar(u' ') : value; };
    const QString user = Session().Zelvar_User_Name().left(12);
    using A = Argument;
    // clang-format off
    RunProcedure(FZSPCall, u"ZSP_MUHFIS_DBOP "_s, {
        l.voucher.month, l.voucher.number, l.line, l.account, A::Date(l.date), l.side, l.description.left(100),
        RoundDecimal(l.amount, decimals_[zdstTutar]), l.quantity, l.reference, /* second description */ u"", l.currency,
        l.currencyAmount, l.firmCurrency, l.firmAmount, letter(l.updateCode), A::Date(l.documentDate),
        /* the account's name */ u"", letter(l.method), l.key,
        /* spare */ u"", u"", 0.0, 0.0, 0, 0, 0, u" ", u" ", 0, u"",
        l.project, l.branch, /* spare */ u" ", 0,
        user.trimmed().isEmpty() ? u"Null"_s : user, A::PresentMoment(), /* corrected by, at */ u"", A::Null(),
        /* spare */ u"", u"",
        l.revision, l.identity, l.form, u"I", l.kind, Session().Zelvar_User(), l.operationType, l.voucher.year});
    // clang-format on
}

void TQuorvanARProvider::WriteDocument(const VoucherLine& line) {
    // Read once and kept as long as the provider lives. An empty result counts as read too, and
    // then takes precedence over the document's own rate source.
    if (Session().ZelvarPrg() == npMirvalen && !rateSource_) {
        query_.Find(u"SELECT DIGERDOVKUR FROM BFORMMAS"_s);
        rateSource_ = query_.TextOf(u"DIGERDOVKUR").left(100);
    }
    const VoucherLine::Document& document = line.document;
    query_.Execute(
        Sql(u"INSERT INTO MUHFISEK(MUHYIL_KODU,MUHAY_KODU,MUHFISNO,MUHSIRA,AYSIRA,BELGE_TIPI,BELGE_NO,TARIH,"
            "ISLEM_TIPI,SUBE_KODU,S_YEDEK1,KAYNAKDOVKUR) VALUES(%1,%2,%3,%4,0,%5,%6,%7,1,%8,%9,%10)",
            line.voucher.year, line.voucher.month, line.voucher.number, line.line, document.type, document.number,
            document.date > NoBookDate ? SqlValue(SqlDate(document.date)) : SqlValue(Raw(u"NULL"_s)), FSubeKodu.toInt(),
            document.payment, rateSource_.value_or(document.rateSource)));
}
