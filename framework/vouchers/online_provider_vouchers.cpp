// Chooses the voucher for the lines of a batch: the old one, the day's, or a new one.

#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/vouchers/online_provider.h"
#include "platform/runtime/clock.h"

namespace {

constexpr int IntegrationTexts = 13;

QString PadWithZeros(int number, int width) { return PadLeft(QString::number(number), width, u'0'); }
QString BeginsWithPattern(const QString& start) { return start + u'%'; }
// Returns T for receipts, E for payments and M for all others.
QChar VoucherKindOf(const QString& lineKind) { return lineKind == u"KB" ? u'T' : lineKind == u"KA" ? u'E' : u'M'; }
// One setting governs two places: ChooseVoucher then refuses a closed voucher of the day, and
// CreateVoucherMaster, if the approved version is high enough, writes YEDEK7 into new masters.
bool ChecksForClosedVouchers() { return ReadPrgParamFlag(u"MUHASEBE"_s, u"DOGRUDANAKTARIMDENETLE"_s); }

// Must accept the same keys as the three LIKE patterns in FindInvoiceVoucherNo. For DD, the prefix
// 11$ fills places 0 to 2, any five characters fill 3 to 7, and FT must stand at places 8 and 9,
// as in 11$00001FT.
bool IsEDefterInvoiceLine(const Enteg_rec& line) {
    const QString& key = line.EntegrefKey;
    if (line.Belge_Tipi != u"Fatura") return false;
    return (line.MGecDK == u"CB" && key.startsWith(u"011")) || (line.MGecDK == u"CA" && key.startsWith(u"012")) ||
           (line.MGecDK == u"DD" && key.startsWith(u"11$") && key.mid(8, 2) == u"FT");
}

}  // namespace

// Leaves the number empty, so the result names a month and not yet a voucher. Callers fill in the
// number before they use its conditions.
VoucherId TOnlineARProvider::MonthOf(TDateTime date) {
    return {LocalizationConvert::GetLocalYearFromDateTime(date).toInt(),
            ToDBMonth(LocalizationConvert::GetLocalMonthFromDateTime(date).toInt())};
}

void TOnlineARProvider::ChooseVoucher(const Enteg_rec& first) {
    // Must come before the searches below: NumberUserAndTypeCondition limits them to the batch's
    // voucher as long as that has a number. Once it is cleared, they may find another voucher.
    if (!MayContinueVoucher(first)) batch_.voucher = {};
    VoucherId chosen = MonthOf(first.Tarih);
    // Without one of the two groupings below, the batch goes on with its own voucher, or with none
    // if it was just cleared.
    chosen.number = batch_.voucher.number;
    if (gunBazinda) {
        chosen.number = FindDayVoucherNo(first.MGecDK, {}, first.Aciklama, first.Tarih);
        // An empty number leads to a new voucher below, so nothing is added to a closed one.
        if (ChecksForClosedVouchers() && IsVoucherClosed(chosen)) chosen.number.clear();
    } else if (EDefterFatGun > 0 && IsEDefterInvoiceLine(first)) {
        // Replaces the batch's own number too. The result is empty once that voucher holds its
        // full count of invoices, and a new one is then started.
        chosen.number = FindInvoiceVoucherNo(first.Tarih);
    }
    if (!chosen.number.isEmpty()) return ContinueVoucher(chosen, first.Tarih);
    // Deletes empty masters first, so that the month's voucher numbers have no gap.
    for (const OldVoucher& old : batch_.oldVouchers) DeleteMasterIfEmpty(old.id);
    CreateVoucherMaster(first.MGecDK, first.Tarih);
}

// A voucher is continued only on the same day and, if the settings ask for it, by the same user
// and for the same operation type.
bool TOnlineARProvider::MayContinueVoucher(const Enteg_rec& first) {
    // Dates carry the time as a fraction, so whole days are compared: 45000.25 and 45000.75 are
    // the same day.
    if (batch_.voucher.number.isEmpty() || std::floor(batch_.date) != std::floor(first.Tarih)) return false;
    if (kulbazinda && batch_.oldUser != Session().Zelvar_User()) return false;
    if (islemtipbazinda && batch_.oldOperationType != batch_.operationType) return false;
    // The master must still exist and be of the line's kind. A KB line needs T, for example, so it
    // cannot join a voucher stored with E.
    return query_.Find(Sql(u"SELECT FISTIP FROM TBLMUHMAS WHERE %1", Raw(batch_.voucher.MasterCondition()))) &&
           query_.LetterOf(u"FISTIP") == VoucherKindOf(first.MGecDK);
}

// Counterpart of CreateVoucherMaster: both set the voucher, date and last line of the batch. Here
// the last line is the highest SIRA already stored, while a new voucher starts from 0.
void TOnlineARProvider::ContinueVoucher(const VoucherId& voucher, TDateTime date) {
    batch_.voucher = voucher;
    batch_.date = date;
    query_.Find(Sql(u"SELECT MAX(SIRA) SIRA FROM TBLMUHFIS WHERE %1", Raw(voucher.LinesCondition())));
    batch_.lastLine = query_.NumberOf(u"SIRA");
}

// --- Finding a voucher to continue

QString TOnlineARProvider::BranchCondition() const {
    // Without accounting by branch there is no restriction. Otherwise the text starts with AND, so
    // it can only follow an existing condition.
    if (!AccountData.SubeliMuh) return {};
    return FSubeKodu.isEmpty() ? u" AND "_s + Session().WhereXValue() : Sql(u" AND SUBE_KODU = %1", FSubeKodu.toInt());
}

// Each part starts with AND, for use after an existing condition. With subeBazinda, branch 3 gives
// the pattern 00003%, which fits the first five digits that NextMasterNo writes.
QString TOnlineARProvider::NumberUserAndTypeCondition() const {
    QString condition;
    if (subeBazinda) condition += Sql(u" AND FISNO LIKE %1", BeginsWithPattern(PadWithZeros(FSubeKodu.toInt(), 5)));
    if (!batch_.voucher.number.isEmpty()) condition += Sql(u" AND FISNO = %1", batch_.voucher.number);
    if (kulbazinda) condition += Sql(u" AND KULL_ID = %1", Session().Zelvar_User());
    if (islemtipbazinda) condition += Sql(u" AND ISLEMTIPI = %1", batch_.operationType);
    return condition;
}

// Returns the highest matching number. MAX yields a row even when nothing matches, so the caller
// tests the number for being empty and not whether a row was found.
QString TOnlineARProvider::FindDayVoucherNo(const QString& kind, const QString& key, const QString& description,
                                            TDateTime date) {
    const SqlDate day(date);
    // Whether an advice note of that day was posted in several branches, which then share the day's voucher.
    const bool isShared =
        kind == u"DD" && AccountData.SubeliMuh &&
        query_.Find(Sql(u"SELECT YEDEK9 FROM DEKOTRA WHERE TARIH = %1 AND SUBEGIRILECEK = 'E'", day)) &&
        query_.Find(Sql(u"SELECT F.SUBE_KODU FROM TBLMUHFIS F, DEKOTRA D WHERE F.TARIH = D.TARIH AND F.ENTEGREFKEY = "
                        "D.ENTEGREFKEY AND F.TARIH = %1 AND F.SUBE_KODU <> D.SUBE_KODU",
                        day));
    const VoucherId month = MonthOf(date);
    QString select = Sql(u"SELECT MAX(FISNO) FISNO FROM TBLMUHFIS WHERE YIL_KODU = %1 AND AY_KODU = %2 AND TARIH = %3",
                         month.year, month.month, day);
    // For a shared voucher the branch condition is left out, because its lines may be stored under
    // another branch than the present one.
    select += (isShared ? QString() : BranchCondition()) + NumberUserAndTypeCondition();

    // Cash lines also accept rows that have no MGECDK, provided that their description begins with
    // GÜNLÜK KASA.
    if (kind == u"KA" || kind == u"KB")
        select += Sql(u" AND (MGECDK = %1 OR (MGECDK IS NULL AND ACIKLAMA LIKE %2))", kind, u"GÜNLÜK KASA%");
    else
        select += Sql(u" AND MGECDK = %1", kind);
    // Such a line joins only a voucher that has a line whose description ends in these words.
    if (kind == u"DD" && !FGunBaz && description.contains(u"TALEP FISI"))
        select += Sql(u" AND ACIKLAMA LIKE %1", u"%TALEP FISI");

    // Payroll lines share no voucher with other business. Without daily vouchers they also share none with lines of
    // another reference key.
    if (Session().ZelvarPrg() != npMirvalen)
        select += key.isEmpty() ? QString() : Sql(u" AND ENTEGREFKEY LIKE %1", BeginsWithPattern(key));
    else if (gunBazinda && kind == u"DD")
        select += Sql(u" AND ENTEGREFKEY LIKE %1", u"ZPP%");
    else if (!key.isEmpty())
        select += u" AND "_s + KeyCondition(key);
    query_.Find(select);
    return query_.TextOf(u"FISNO");
}

// Divides the month into spans of EDefterFatGun days and continues the latest invoice voucher of
// the span. EDefterFatGun must be above 0, which ChooseVoucher checks before the call.
QString TOnlineARProvider::FindInvoiceVoucherNo(TDateTime date) {
    const auto [year, month, day] = DecodeDate(date);
    // With spans of 10 days, day 17 gives 16 / 10 * 10 + 1 = 11, so the span runs from 11 to 20.
    // The integer division must come before the multiplication.
    const int firstDay = (day - 1) / EDefterFatGun * EDefterFatGun + 1;
    // Cuts the last span at the end of the month: day 31 starts a span at 31, which would
    // otherwise run to day 40.
    const int lastDay = std::min(firstDay + EDefterFatGun - 1, DaysInMonth(year, month));
    query_.Find(
        Sql(u"SELECT MAX(FISNO) FISNO FROM TBLMUHFIS WHERE TARIH BETWEEN %1 AND %2%3 AND (ENTEGREFKEY LIKE %4 OR "
            "ENTEGREFKEY LIKE %5 OR ENTEGREFKEY LIKE %6)",
            SqlDate(EncodeDate(year, month, firstDay)), SqlDate(EncodeDate(year, month, lastDay)),
            Raw(BranchCondition() + NumberUserAndTypeCondition()), u"011%", u"012%", u"11$_____FT%"));
    VoucherId voucher = MonthOf(date);
    voucher.number = query_.TextOf(u"FISNO");
    // If the span has no posted invoice lines that match, the batch's own voucher is measured
    // against the limit instead.
    if (voucher.number.isEmpty()) voucher.number = batch_.voucher.number;
    // Several lines of one invoice share a key, so distinct keys are counted, not lines. With a
    // limit of 100, a voucher with 99 keys is continued and one with 100 is not.
    query_.Find(Sql(u"SELECT COUNT(DISTINCT ENTEGREFKEY) ADET FROM TBLMUHFIS WHERE %1", Raw(voucher.LinesCondition())));
    return query_.NumberOf(u"ADET") < EDefterFatAdet ? voucher.number : QString();
}

// A master that is missing, or whose YEDEK7 is NULL or H, counts as open.
bool TOnlineARProvider::IsVoucherClosed(const VoucherId& voucher) {
    return query_.Find(Sql(u"SELECT YEDEK7 FROM TBLMUHMAS WHERE %1 AND YEDEK7 = 'E'", Raw(voucher.MasterCondition())));
}

// --- Voucher headers ---

void TOnlineARProvider::CreateVoucherMaster(const QString& kind, TDateTime date) {
    constexpr int firstTitle = 1208, userText = 1215;
    // The order is that of the message numbers: KB takes 1208, KA 1209 and so on to DD with 1214.
    // A kind added here would run into 1215, the text for the user.
    static const QStringList kinds = {u"KB"_s, u"KA"_s, u"CB"_s, u"CA"_s, u"SB"_s, u"SA"_s, u"DD"_s};
    const TBasisClass& session = Session();
    const QString title =
        kinds.contains(kind) ? GetTextById(firstTitle + int(kinds.indexOf(kind)), IntegrationTexts) : QString();
    const QString user = AccountData.User_Sor == u'E'
                             ? GetTextById(userText, IntegrationTexts) + QString::number(session.Zelvar_User())
                             : QString();
    const bool canClose = ChecksForClosedVouchers() && IsApprovedVersionAtLeast(5, 0, 12);

    VoucherId voucher = MonthOf(date);
    voucher.number = NextMasterNo(date);
    // The column YEDEK7 and its value H are added by the same flag, so the two lists of the
    // statement stay equally long.
    query_.Execute(
        Sql(u"INSERT INTO TBLMUHMAS (AY_KODU,MAS_FISNO,MASACIK1,MASACIK2,RES_YEVM_NO,FISTIP,YEDEK2,"
            "UPDATE_KODU,VERSIYON,SUBE_KODU,YEDEK8,KAYITYAPANKUL,KAYITTARIHI,MASACIK3,YIL_KODU%1) VALUES "
            "(%2,%3,%4,Null,0,%5,Null,Null,'5.0@0',%6,0,%7,%8,%9,%10%11)",
            Raw(canClose ? u",YEDEK7"_s : QString()), voucher.month, voucher.number, title, VoucherKindOf(kind),
            FSubeKodu.toInt(), session.Zelvar_User_Name(), SqlDate(Now(), true), user, voucher.year,
            Raw(canClose ? u",'H'"_s : QString())));
    // The batch takes over the voucher after the insert, so an insert that throws leaves the
    // batch's former voucher in place.
    batch_.voucher = voucher;
    batch_.date = date;
    batch_.lastLine = 0;
}

// Returns the next voucher number: five digits for the branch, four for month and day (or zeros), and a counter of six
// digits.
QString TOnlineARProvider::NextMasterNo(TDateTime date) {
    const int branch = FSubeKodu.toInt();
    const QString place = PadWithZeros(AccountData.SubeliMuh || subeBazinda ? branch : AccountData.MerkezKodu, 5);
    // For branch 3 on day 07 of month 03, the start is 000030307 with gunFisNo and 000030000
    // without it.
    const QString start = place + (gunFisNo ? LocalizationConvert::GetLocalMonthFromDateTime(date) +
                                                  LocalizationConvert::GetLocalDayFromDateTime(date)
                                            : u"0000"_s);
    VoucherId voucher = MonthOf(date);
    QString select = Sql(u"SELECT MAX(MAS_FISNO) SON FROM TBLMUHMAS WHERE YIL_KODU = %1 AND AY_KODU = %2", voucher.year,
                         voucher.month);
    // With gunFisNo the counter runs separately for each day. With subeBazinda alone, it runs on
    // through the month among the numbers of that branch.
    if (gunFisNo || subeBazinda) select += Sql(u" AND MAS_FISNO LIKE %1", BeginsWithPattern(gunFisNo ? start : place));
    if (AccountData.SubeliMuh || (!gunFisNo && Session().ZelvarPrg() == npMirvalen))
        select += Sql(u" AND SUBE_KODU = %1", branch);
    query_.Find(select);
    // If no number matches, the counter starts at 000000 and the loop's first step makes it
    // 000001. Fifteen digits need 64 bits.
    qint64 number = FisNoToInt64(query_.TextOf(u"SON").isEmpty() ? start + u"000000"_s : query_.TextOf(u"SON"));
    // The number must be unused in all branches, because the documents of lines, and users who delete a voucher,
    // identify it only by its number.
    do {
        voucher.number = Int64ToFisNo(++number);
    } while (query_.Find(Sql(u"SELECT MAS_FISNO FROM TBLMUHMAS WHERE %1", Raw(voucher.MasterCondition()))));
    return voucher.number;
}

// Keeps a master that still has lines. An empty number stands for no voucher and is skipped before
// any query.
void TOnlineARProvider::DeleteMasterIfEmpty(const VoucherId& voucher) {
    if (voucher.number.isEmpty() ||
        query_.Find(Sql(u"SELECT FISNO FROM TBLMUHFIS WHERE %1", Raw(voucher.LinesCondition()))))
        return;
    query_.Execute(Sql(u"DELETE FROM TBLMUHMAS WHERE %1", Raw(voucher.MasterCondition())));
    batch_.masterDeleted = true;
}
