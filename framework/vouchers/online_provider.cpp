/*
 * Replaces or reverses the vouchers of an earlier batch and writes the new lines with a line that
 * balances them. The step for old records only reads: it collects conditions, old vouchers and
 * reversal lines in batch_. DoWriteAccList then does the writing through WriteBatch, which undoes
 * the old lines first, adds the new ones and finally removes masters left without lines. Append
 * gives each line its voucher and line number from batch_ and sums the totals from which the
 * balancing amount is derived. batch_ is reset when DoWriteAccList ends, even by an exception, so
 * old records must be announced again for each batch.
 */
#include "framework/vouchers/online_provider.h"

#include <QScopeGuard>

#include "framework/forms/basis_zel_form.h"
#include "framework/forms/form_voucher.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/product_lines/e_defter.h"
#include "platform/runtime/clock.h"

namespace {

constexpr int AccountingModule = 12;
constexpr int IntegrationTexts = 13;
// These are also the values of column BA, with which DoReverseOldRecords compares them.
constexpr QChar Debit = u'1', Credit = u'2';

bool IsCashLine(const QString& kind) { return kind == u"KA" || kind == u"KB"; }
bool ReversesInSeparateVoucher() { return ReadPrgParamFlag(u"MUH"_s, u"TERSKAYITAYRIFIS"_s); }

// Amounts are stored without a sign, so the sign survives only in the side. A positive amount is a
// credit for KB, CB and SB and a debit for other kinds: -50 of kind KA becomes a credit of 50.
// Other kinds fall back to the currency amount if Tutar is 0.
QChar FindSide(const Enteg_rec& line) {
    if (line.MGecDK == u"KB" || line.MGecDK == u"CB" || line.MGecDK == u"SB") return line.Tutar > 0 ? Credit : Debit;
    return (line.Tutar != 0 ? line.Tutar : line.DovTut) > 0 ? Debit : Credit;
}

// Removes tax words from a description: "KİRA KDVSI", of a tax line, becomes "KİRA ".
QString RemoveTaxWords(const QString& description) {
    // The order of the list decides, not the position in the text. A description that begins with
    // a word is not cut at that word, since nothing would be left of it.
    for (const QStringView word : {u"KDVSI", u"KUR FARKI", u"STOPAJ", u"SSDF"})
        if (const qsizetype at = description.indexOf(word); at > 0) return description.left(at);
    return description;
}

}  // namespace

TOnlineARProvider::TOnlineARProvider(const ProviderSetup& setup)
    : TQuorvanARProvider(setup, u"MUHFIS"_s), QMPar(setup.ConnectInfo) {
    QMPar.Find(
        u"SELECT PRM.*,M1.HS_ADI BYUVHESISIM, M2.HS_ADI AYUVHESISIM FROM MUHAPRM PRM LEFT OUTER JOIN TBLMUPLAN M1 ON "
        "(M1.HESAP_KODU = PRM.YUVHESAPKODU) LEFT OUTER JOIN TBLMUPLAN M2 ON (M2.HESAP_KODU = PRM.AYUVHESAPKODU)"_s);
    const auto isOn = [this](QStringView column) { return QMPar.TextOf(column) == u"E"; };
    // gunBazinda is only a starting value here; WriteBatch derives it again from FGunBaz for each
    // batch.
    FGunBaz = gunBazinda = isOn(u"GUNBAZAKTARIM");
    gunFisNo = isOn(u"GUNBAZFISNO");
    subeBazinda = isOn(u"YEDEK3");
    kulbazinda = isOn(u"KULBAZAKTARIM");
    islemtipbazinda = isOn(u"ISLEMTIPIBAZAKTARIM");
    // The setting holds two numbers: "3;50" gives 3 days and 50 for EDefterFatAdet. A missing or
    // unreadable part becomes 0.
    const QString grouping = ReadPrgParamText(u"MUHASEBE"_s, u"EDEFTERFATURAAYNIFIS"_s);
    EDefterFatGun = grouping.section(u';', 0, 0).toInt();
    EDefterFatAdet = grouping.section(u';', 1, 1).toInt();
    FSilinenBelgeSistemi =
        Session().ZelvarPrg() == npProf && IsApprovedVersionAtLeast(9, 0, 33) && CanRestoreDeleted(AccountingModule, 4);
}

// --- Lines of an earlier batch ---

// Returns the condition for the lines of an earlier batch. Lines from before vouchers had a GUID are found by their
// key.
QString TOnlineARProvider::FindOldLinesCondition(const QString& key) {
    FOldRecFound = true;
    // There may also be staged rows, for example of a colleague whose vouchers the accounting module creates.
    if (!key.trimmed().isEmpty()) PlanCancellingStagedRows(key, true);
    FGuidExist = false;
    // WriteNewLines keeps this GUID if it is not empty, so the new lines carry the identity of the
    // batch they replace.
    batch_.identity = FindVoucherGuid(key, u"TBLMUHFIS"_s);
    if (FGuidExist) return Sql(u"GUID = %1", batch_.identity);
    // An empty key selects no rows at all: 1 = 0 is false for every row, so the DELETE built from
    // this condition removes nothing.
    return key.trimmed().isEmpty() ? u"1 = 0"_s : KeyConditionInBranch(key);
}

void TOnlineARProvider::DoReplaceOldRecords(const QString& key) {
    const QString oldLines = FindOldLinesCondition(key);
    batch_.oldLines.append(oldLines);
    batch_.revision = 1;
    TMuhXQuery row(ConnectInfo());
    if (!row.Find(Sql(u"SELECT DISTINCT FISNO,AY_KODU,TARIH,KULL_ID,ISLEMTIPI,YIL_KODU FROM TBLMUHFIS WHERE %1",
                      Raw(oldLines))))
        return;
    const auto voucherOfRow = [&] {
        return VoucherId{row.NumberOf(u"YIL_KODU"), row.NumberOf(u"AY_KODU"), row.TextOf(u"FISNO")};
    };
    // The first row supplies the voucher, date, user and operation type of the old batch. The loop
    // below starts at that same row, so this voucher is in oldVouchers too.
    batch_.voucher = voucherOfRow();
    batch_.date = row.DateOf(u"TARIH");
    batch_.oldUser = row.NumberOf(u"KULL_ID");
    batch_.oldOperationType = row.TextOf(u"ISLEMTIPI");
    for (; !row.Eof(); row.Next()) batch_.oldVouchers.push_back({voucherOfRow(), row.DateOf(u"TARIH")});
    // The copy has to be taken now, because DeleteReplacedLines removes the lines before it is
    // known whether the master goes as well. WriteBatch saves the copy only in that case.
    if (FSilinenBelgeSistemi)
        batch_.deleted = DeletedVoucher::Capture(ConnectInfo(), batch_.voucher, batch_.date, AccountData.SubeliMuh);
}

void TOnlineARProvider::DoReverseOldRecords(const QString& key) {
    const Raw oldLines{FindOldLinesCondition(key)};
    // Several keys, for example those of the parts of a month, may share one voucher GUID. Its lines are reversed once.
    if (batch_.oldLines.contains(oldLines.text)) return;
    batch_.oldLines.append(oldLines.text);
    TMuhXQuery& row = query_;
    row.Find(Sql(u"SELECT MAX(ISLEMSIRANO) SON FROM TBLMUHFIS WHERE %1", oldLines));
    const int last = row.NumberOf(u"SON");
    batch_.revision = last + 1;
    // Only the lines of the latest revision with the form D are reversed. Reversal lines have the
    // form T, so a batch whose latest revision is itself a reversal yields no rows and is not
    // reversed twice.
    row.Find(Sql(u"SELECT * FROM TBLMUHFIS WHERE %1 AND KAYITSEKLI = 'D' AND ISLEMSIRANO = %2 ORDER BY FISNO, SIRA",
                 oldLines, last));
    const bool isOfToday = ReversesInSeparateVoucher();
    // Each line is mirrored by swapping its side and keeping its amount: a debit of 100 becomes a
    // credit of 100. Key, GUID and operation type stay those of the old line. A separate voucher
    // is dated today, otherwise the line keeps its old date.
    for (; !row.Eof(); row.Next())
        batch_.reversal.push_back({.account = row.TextOf(u"HES_KOD"),
                                   .date = isOfToday ? Today() : row.DateOf(u"TARIH"),
                                   .side = row.LetterOf(u"BA") == Debit ? Credit : Debit,
                                   .description = row.TextOf(u"ACIKLAMA"),
                                   .amount = row.AmountOf(u"TUTAR"),
                                   .quantity = row.AmountOf(u"MIKTAR"),
                                   .reference = row.TextOf(u"REF_KOD"),
                                   .currency = row.NumberOf(u"DOVIZTIP"),
                                   .currencyAmount = row.AmountOf(u"DOVIZTUT"),
                                   .updateCode = row.LetterOf(u"UPDATEKODU"),
                                   .documentDate = row.DateOf(u"EVRAKTARIHI"),
                                   .method = row.LetterOf(u"YONTEM"),
                                   .key = row.TextOf(u"ENTEGREFKEY"),
                                   .project = row.TextOf(u"PROJE_KODU"),
                                   .branch = row.NumberOf(u"SUBE_KODU"),
                                   .revision = batch_.revision,
                                   .form = u'T',
                                   .identity = row.TextOf(u"GUID"),
                                   .kind = row.TextOf(u"MGECDK"),
                                   .operationType = row.TextOf(u"ISLEMTIPI")});
}

void TOnlineARProvider::WriteReversal() {
    const auto end = batch_.reversal.cend();
    // The inner loop consumes a run of adjacent lines with the same key, and each run gets its own
    // choice of voucher. The rows are sorted by voucher and line, so a key that returns later
    // starts a new run.
    for (auto line = batch_.reversal.cbegin(); line != end;) {
        const VoucherLine& first = *line;
        RequireEDefterDateOpen(first.date);
        batch_.voucher = {};
        VoucherId voucher = MonthOf(first.date);
        // Without separate vouchers, the reversal goes to a voucher of the old date if one is
        // found. An empty number means that a new master is needed.
        if (!ReversesInSeparateVoucher()) voucher.number = FindDayVoucherNo(first.kind, first.key, {}, first.date);
        voucher.number.isEmpty() ? CreateVoucherMaster(first.kind, first.date) : ContinueVoucher(voucher, first.date);
        for (; line != end && line->key == first.key; ++line) Append(*line);
    }
    // Clearing the voucher keeps the new lines from being added to the separate reversal voucher.
    if (ReversesInSeparateVoucher()) batch_.voucher = {};
}

void TOnlineARProvider::DeleteReplacedLines() {
    constexpr int moduleOfOneBranch = 28;
    // All old dates are checked before the first DELETE.
    for (const OldVoucher& old : batch_.oldVouchers) RequireEDefterDateOpen(old.date);
    // A GUID already identifies the lines, so the branch is added only for lines that were found
    // by their key.
    const bool ofOwnBranch = !FGuidExist && AccountData.SubeliMuh && Session().Zelvar_Modul() == moduleOfOneBranch;
    for (const QString& lines : batch_.oldLines)
        query_.Execute(Sql(u"DELETE FROM TBLMUHFIS WHERE %1%2", Raw(lines),
                           Raw(ofOwnBranch ? Sql(u" AND SUBE_KODU = %1", FSubeKodu.toInt()) : QString())));
}

// --- Writing the batch ---

void TOnlineARProvider::DoWriteAccList() {
    // The reset waits until the function is left because OfferPrint still reads batch_. It also
    // runs when Write raises an error, so no old lines remain planned for the next batch.
    const auto ended = qScopeGuard([this] {
        batch_ = {};
        SetProcessOld(false);
    });
    // Cleared first, so that a number after Write proves that this batch has written a new line.
    FFisNo.clear();
    FCanDoPrintInForm = false;
    if (Write([this] { WriteBatch(); }) && !FFisNo.isEmpty()) OfferPrint(batch_.identity, batch_.voucher);
}

void TOnlineARProvider::WriteBatch() {
    // GetWithoutGuid is public and may change between batches, so the mode is determined anew each
    // time.
    gunBazinda = FGunBaz || GetWithoutGuid;
    batch_.operationType = FindOperationType().value_or(QString());
    if (IsProcessOldActive()) {
        CancelStagedRows();
        IsInverse ? WriteReversal() : DeleteReplacedLines();
    }

    // An empty list is a plain cancellation: the old lines are undone and nothing is added.
    // Without a voucher number, the rounding below is skipped too.
    if (AccList.empty())
        batch_.voucher = {};
    else
        WriteNewLines();
    // This must follow the new lines, which may have gone into one of the old vouchers; before
    // them, its master could look empty and be deleted.
    for (const OldVoucher& old : batch_.oldVouchers) DeleteMasterIfEmpty(old.id);
    // The chosen voucher can be empty as well, if all new lines were skipped for having no amount.
    DeleteMasterIfEmpty(batch_.voucher);

    if (Session().ZelvarPrg() == npProf && !batch_.voucher.number.isEmpty()) {
        const VoucherToRound voucher{.number = batch_.voucher.number,
                                     .year = batch_.voucher.year,
                                     .month = LocalizationConvert::GetLocalMonthFromDateTime(batch_.date).toInt(),
                                     .branch = FSubeKodu.toInt(),
                                     .parameters = &QMPar};
        TMuhFisYuvRec rounded;
        rounded.result = RoundVoucher(ConnectInfo(), voucher, rounded);
        // Results are appended, so those of earlier batches stay in the list.
        if (rounded.result != NothingToBalance) FisyuvL.push_back(rounded);
    }
    if (batch_.deleted && batch_.masterDeleted) batch_.deleted->Save();
}

void TOnlineARProvider::WriteNewLines() {
    constexpr int notApproved = 297, approvalTexts = 38;
    // All approvals are checked before the first new line is written. A line without an approval
    // number passes; one with a number needs the type A.
    for (const Enteg_rec& line : AccList)
        if (line.OnayNum > 0 && line.OnayTipi != u'A') RaiseWarning(GetTextById(notApproved, approvalTexts));
    // The first line stands for the whole batch: its date is checked and its data choose the
    // voucher.
    RequireEDefterDateOpen(AccList.front().Tarih);
    ChooseVoucher(AccList.front());
    if (batch_.identity.isEmpty()) {
        batch_.identity = NewGuidText();
        // A fresh batch starts at revision 0 and gets 1. A reversal of revision 1 has set 2, which
        // the new lines share if the old GUID was found; without a GUID they get 3.
        ++batch_.revision;
    }
    // Append has also counted the reversal lines. They must not enter the balancing amount of the
    // new lines.
    batch_.totals = {};
    // The loop works on copies, so AccList keeps the caller's values, and the balancing line
    // starts from the unchanged last line.
    for (Enteg_rec line : AccList) {
        if (line.KayitTipi != StagedLog && !HasAmount(line)) continue;
        RoundInGeneralProductLine(line, decimals_);
        line.RefKod = batch_.operationType;
        MapAccount(line);
        NormalizeAccItem(line);
        Append(ToVoucherLine(line));
    }
    if (!MahsupKapatma) WriteBalancingLine(AccList.back());
}

VoucherLine TOnlineARProvider::ToVoucherLine(const Enteg_rec& line) const {
    // Only npDemirbas gets a rounded currency amount without a sign. Elsewhere the sign is kept,
    // which is why Append takes the absolute value for its totals.
    const double currencyAmount = Session().ZelvarPrg() == npDemirbas
                                      ? std::abs(RoundDecimal(line.DovTut, decimals_[zdstDovTutar]))
                                      : line.DovTut;
    const bool isOfFirm = line.Doviz_Tipi == AccountData.FirmaDovTipi;
    return {.account = line.Kod,
            .date = line.Tarih,
            .side = FindSide(line),
            .description = line.Aciklama,
            .amount = std::abs(RoundDecimal(line.Tutar, decimals_[zdstTutar])),
            .quantity = line.Miktar,
            .reference = line.MuhRefKod,
            .currency = line.Doviz_Tipi,
            .currencyAmount = currencyAmount,
            .firmCurrency = isOfFirm ? line.Doviz_Tipi : 0,
            .firmAmount = isOfFirm ? currencyAmount : 0,
            .updateCode = line.Update_kodu,
            .documentDate = line.EvrakTarihi,
            .method = line.yontem,
            .key = line.EntegrefKey,
            .project = line.proje_kodu,
            .branch = FindBranch(line),
            .revision = batch_.revision,
            .form = u'D',
            .identity = batch_.identity,
            .kind = line.MGecDK,
            .operationType = batch_.operationType,
            .document = FindDocument(line)};
}

int TOnlineARProvider::FindBranch(const Enteg_rec& line) const {
    constexpr int adviceNotes = 11, cash = 6;
    const int module = Session().Zelvar_Modul();
    if (module == adviceNotes && line.Yedek5 == u'E') return line.Yedek9;
    // The branch of the line itself counts only for cash keys that begin with 06T, and only if the
    // setting allows it. Other lines get the branch of the batch.
    const bool isTransfer = module == cash && line.EntegrefKey.startsWith(u"06T") && !line.Sube_Kodu.isEmpty() &&
                            ReadPrgParamFlag(u"KASA"_s, u"TRANSFERSUBE"_s);
    return (isTransfer ? line.Sube_Kodu : FSubeKodu).toInt();
}

VoucherLine::Document TOnlineARProvider::FindDocument(const Enteg_rec& line) const {
    const TBasisClass& session = Session();
    // Serves as document number where the line has none of its own, so the voucher must be chosen
    // before lines are converted.
    const QString& number = batch_.voucher.number;
    if (session.ZelvarPrg() == npMirvalen) return {PayrollDocumentType.toString(), number, line.Tarih};
    if (session.ZelvarPrg() != npDemirbas)
        return {line.Belge_Tipi, line.Belge_No, line.Belge_Tarih, line.Odeme_Turu, line.KaynakDovKurBilgisi};
    if (session.Zelvar_Modul() == 202 && session.Zelvar_Program() == 7) return {};
    return {line.Belge_Tipi.isEmpty() ? u"Diğer"_s : line.Belge_Tipi, line.Belge_No.isEmpty() ? number : line.Belge_No,
            line.Tarih};
}

void TOnlineARProvider::Append(VoucherLine line) {
    line.voucher = batch_.voucher;
    line.line = batch_.lastLine + 1;
    // A line that is not written uses up no line number and does not count in the totals, so the
    // numbering has no gap.
    if (!WriteVoucherLine(line)) return;
    ++batch_.lastLine;
    // Reversal lines leave FFisNo alone, so a batch that only reverses offers no print.
    if (line.form == u'D') FFisNo = line.voucher.number;
    Totals& totals = batch_.totals;
    (line.side == Debit ? totals.debit : totals.credit) += line.amount;
    (line.side == Debit ? totals.currencyDebit : totals.currencyCredit) += std::abs(line.currencyAmount);
}

void TOnlineARProvider::WriteBalancingLine(const Enteg_rec& last) {
    const Totals& totals = batch_.totals;
    // Positive if debit is short: a debit of 100 and a credit of 118 give 18, to be added as
    // debit. A negative result is added as credit. A difference only in currency adds no line.
    const double missingDebit = RoundDecimal(totals.credit - totals.debit, decimals_[zdstTutar]);
    if (missingDebit == 0) return;

    constexpr int firstKindText = 1201, roundingText = 1207, noRoundingAccount = 1868;
    static const QStringList kinds = {u"KB"_s, u"KA"_s, u"CB"_s, u"CA"_s, u"SB"_s, u"SA"_s};
    // The texts follow the order of the list: CB has index 2 and gets 1203. The -1 of an unknown
    // kind does no harm, since such a line ends at the rounding account, which sets its own text.
    int text = firstKindText + int(kinds.indexOf(last.MGecDK));
    Enteg_rec counter = last;
    // From here on an empty account means that none has been found yet.
    counter.Kod.clear();
    counter.Miktar = counter.Doviz_Tipi = 0;
    if (IsCashLine(last.MGecDK)) {
        query_.Find(Sql(u"select muh_kod,doviztipi from tblkasamas where (ksmas_kod=%1) and (Sube_kodu=%2)",
                        last.Ks_Kod, FSubeKodu.toInt()));
        counter.Kod = query_.TextOf(u"MUH_KOD");
        counter.Doviz_Tipi = query_.NumberOf(u"DOVIZTIPI");
        // A cash line never falls back to the rounding account; without an account of its cash
        // desk the batch stops here.
        if (counter.Kod.isEmpty()) RaiseWarning(last.Ks_Kod + u" kasasının muhasebe kodu tanımlı değil."_s);
    } else if (kinds.contains(last.MGecDK) && Session().ZelvarPrg() != npDemirbas &&
               Session().ZelvarPrg() != npMirvalen) {
        counter.Kod = last.MGecDK.startsWith(u'C') ? AccountData.cariheskod : AccountData.saticiheskod;
    }
    // Reached by unknown kinds, by npDemirbas and npMirvalen outside cash, and by an empty
    // customer or supplier account.
    if (counter.Kod.isEmpty()) {
        // The separate account serves only the credit side, that is a negative missingDebit.
        const bool hasOwn =
            missingDebit < 0 && IsApprovedVersionAtLeast(9, 0, 26) && !AccountData.yuvalacakheskod.isEmpty();
        counter.Kod = hasOwn ? AccountData.yuvalacakheskod : AccountData.yuvheskod;
        text = roundingText;
    }
    if (counter.Kod.isEmpty()) RaiseWarning(GetTextById(noRoundingAccount, AccountingModule));

    counter.Aciklama = GetTextById(text, IntegrationTexts);
    if (IsCashLine(last.MGecDK) && ReadPrgParamFlag(u"ENTEGRE"_s, u"KASAACIKLAMADETAY"_s)) {
        const bool isGeneral = last.EntegrefKey.startsWith(u"06F") && !KasaGenelAcik.isEmpty();
        const QString own = isGeneral ? KasaGenelAcik : last.Aciklama;
        if (!own.isEmpty()) counter.Aciklama = RemoveTaxWords(own);
    }
    counter.Tutar = missingDebit;
    const double inCurrency = RoundDecimal(totals.currencyCredit - totals.currencyDebit, decimals_[zdstDovTutar]);
    // Only a cash desk can have set a currency here, as it was cleared above for the others.
    counter.DovTut = counter.Doviz_Tipi == 0 ? 0 : std::abs(inCurrency);
    if (!ErefKodGetir) counter.MuhRefKod.clear();
    if (!KasaFatGenelProje.isEmpty()) counter.proje_kodu = KasaFatGenelProje;
    NormalizeAccItem(counter);

    VoucherLine line = ToVoucherLine(counter);
    // FindSide would judge by the kind of the last line and make 18 of kind KB a credit. The sign
    // of missingDebit has to decide instead. The branch is likewise that of the batch, even if the
    // last line went to another one.
    line.side = missingDebit > 0 ? Debit : Credit;
    line.branch = FSubeKodu.toInt();
    Append(line);
}

void TOnlineARProvider::OfferPrint(const QString& identity, const VoucherId& voucher) {
    if (!CanDoPrint || !IsVoucherPrintAllowed()) return;
    // Set even if neither a handler nor a form takes the print below, so the caller can still
    // offer it with the year and month kept here.
    FCanDoPrintInForm = true;
    XPrintYilKodu = voucher.year;
    XPrintAyKodu = voucher.month;
    // A handler replaces the built-in print, which needs both an active module form and a main
    // window.
    if (OnPrintAfterSuccessSave)
        OnPrintAfterSuccessSave(identity, voucher.year, voucher.month, voucher.number);
    else if (TBasisZelForm* form = FindActiveModuleForm(); form && Session().MainFormHandle() != 0)
        PrintVoucherAfterSave(*form, voucher.year, voucher.month, voucher.number);
}
