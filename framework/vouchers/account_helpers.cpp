/*
 * Converts voucher months and numbers, looks up accounts, prepares accounting lines and balances
 * vouchers with a small difference between debit and credit. InitEntegRec has to run before a line
 * is filled, because it overwrites the record, and NormalizeAccItem after that. RoundVoucher hands
 * the voucher to a VoucherBalancer, which adds up both sides, compares the difference with the
 * limit, and then inserts a line or raises an existing one. It reports through the result record
 * that the caller passes.
 */
#include "framework/vouchers/account_helpers.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zdi_programs.h"
#include "platform/runtime/clock.h"

int ToDBMonth(int month) {
    return Session().ZelvarCulture() == ncIran ? LocalizationConvert::FarsiMonthToDBMonth(month) : month;
}

// Fails on an empty text, on letters, and on a number that doesn't fit into 64 bits.
qint64 FisNoToInt64(const QString& number) {
    bool isNumber = false;
    const qint64 value = number.toLongLong(&isNumber);
    if (!isNumber) throw EConvertError(u"Fiş numarası bir sayı değil: "_s + number);
    return value;
}

QString Int64ToFisNo(qint64 number) { return PadLeft(QString::number(number), 15, u'0').left(15); }

bool IsStockAccount(const QString& code, TMuhXQuery& books) {
    return books.Find(Sql(u"SELECT * FROM STOKHESDEG WHERE HESAPKODU = %1", code));
}

QString GetInflationDiffAccount(const QString& code, TMuhXQuery& books) {
    // Looks up the account and its first three characters, so 120-01-005 can take the setting of
    // 120. The inner join drops a difference account that isn't in the chart with CALIS_BAG F, and
    // AGM decides which row comes first if both match.
    const bool hasOne =
        !code.isEmpty() && books.Find(Sql(u"SELECT M1.ENF_FARK_HESKOD FROM MUPLAN M1 INNER JOIN MUPLAN M2 ON "
                                          "(M2.HESAP_KODU=M1.ENF_FARK_HESKOD AND M2.CALIS_BAG='F') WHERE "
                                          "(M1.HESAP_KODU=%1) OR (M1.HESAP_KODU=%2) ORDER BY M1.AGM DESC",
                                          code, code.left(3)));
    return hasOne ? books.TextOf(u"ENF_FARK_HESKOD") : code;
}

QString MapAccountByOperationType(const QString& code, const QString& operationType) {
    const TIslemHesKodlari* pairs = Session().IslemHesapKodlari();
    if (!Session().IslTipBazHesKodDegisim() || operationType.isEmpty() || !pairs) return code;
    const auto filled = [&](QString pattern) {
        for (qsizetype i = 0; i < std::min(pattern.size(), code.size()); ++i)
            if (pattern[i] == u'?') pattern[i] = code[i];
        return pattern;
    };
    for (int i = 0; i < pairs->Count(); ++i) {
        const TIslemHesKodRec& pair = pairs->Items(i);
        // The first match wins, so the order of the pairs matters.
        if (pair.IslemTipi == operationType && filled(pair.KaynakMuhKod) == code) return filled(pair.HedefMuhKod);
    }
    return code;
}

QString FindRoundingAccount(const PConnect_Rec& books, int branch) {
    TMuhXQuery row(books);
    row.Find(Sql(u"Select YUVARLAMA_KODU from tblparam where sube_kodu = %1", branch));
    return row.TextOf(u"YUVARLAMA_KODU");
}

void InitEntegRec(Enteg_rec& line) {
    // Replaces the whole record: fields that aren't named here return to their defaults.
    line = {.Ks_Kod = GetDefaultKasaCode().left(8),
            .Kull_Id = Session().Zelvar_User(),
            .Update_kodu = u' ',
            .yontem = u' ',
            .OnayTipi = u'A'};
}

void NormalizeAccItem(Enteg_rec& line) {
    // With npMirvalen, the project 99999999 is kept even if projects aren't in use.
    const bool keepsProject =
        Session().Proje_Uygulamasi() == u'E' || (Session().ZelvarPrg() == npMirvalen && line.proje_kodu == u"99999999");
    if (!keepsProject || line.proje_kodu.trimmed().isEmpty()) line.proje_kodu.clear();

    using L = Enteg_rec;
    constexpr std::pair<QString L::*, int> lengths[] = {{&L::MGecDK, 2},
                                                        {&L::Ks_Kod, 8},
                                                        {&L::Kod, 35},
                                                        {&L::Aciklama, 100},
                                                        {&L::MuhRefKod, 15},
                                                        {&L::RefKod, 8},
                                                        {&L::EntegrefKey, 50},
                                                        {&L::modulchoice, 30},
                                                        {&L::yedek, 15},
                                                        {&L::yedek1, 15},
                                                        {&L::proje_kodu, 15},
                                                        {&L::GUID, 50},
                                                        {&L::Sube_Kodu, 10},
                                                        {&L::Belge_No, 17},
                                                        {&L::Belge_Tipi, 50},
                                                        {&L::Odeme_Turu, 50},
                                                        {&L::KaynakDovKurBilgisi, 100}};
    for (const auto& [member, length] : lengths) {
        QString& text = line.*member;
        // A text that consists of one null character counts as empty. Truncating leaves shorter
        // texts alone.
        text.truncate(text.size() == 1 && text.front().isNull() ? 0 : length);
    }
    for (QChar* letter : {&line.yontem, &line.Update_kodu, &line.KayitSekli, &line.Yedek5})
        if (letter->isNull()) *letter = u' ';
}

TZDSVal GetUserDecimals(int module, int program) {
    return GetZDSVal(Session().Zelvar_User(), module, program).value_or(DefaultDecimals);
}

// --- Balancing ---

namespace {

constexpr int AccountingModule = 12;

// Balances one voucher. It refers to the caller's voucher and result instead of copying them, so
// both must outlive it.
class VoucherBalancer {
public:
    VoucherBalancer(const PConnect_Rec& books, const VoucherToRound& voucher, TMuhFisYuvRec& result)
        : voucher_(voucher), result_(result), lines_(books), ownParameters_(books) {}

    VoucherRounding Run();

private:
    // ownParameters_ is filled by Run, and just when the caller passed no parameters, so don't
    // call this earlier.
    const TMuhXQuery& Parameters() const { return voucher_.parameters ? *voucher_.parameters : ownParameters_; }
    // Returns the side whose amount must grow to balance the voucher.
    QChar SideToIncrease() const { return result_.difference > 0 ? u'2' : u'1'; }
    [[noreturn]] void Refuse(int text) const;
    // The statements that change the voucher go through here. If the caller only wants the
    // calculation they are dropped, but the checks still run and result_ is still filled.
    void ChangeVoucher(const QString& statement) { voucher_.changesVoucher ? lines_.Execute(statement) : void(); }
    void InsertRoundingLine(int first, int last);
    void AdjustRoundingLine();
    int FindFirstLineOfSide(const QString& condition);

    const VoucherToRound& voucher_;
    TMuhFisYuvRec& result_;
    TMuhXQuery lines_;
    TMuhXQuery ownParameters_;
    // The difference, the limit and the stored amounts share this precision. With different ones,
    // a remainder could be left after balancing.
    const int decimals_ = GetUserDecimals(AccountingModule, 4)[zdstTutar];
    // Built from voucher_, so it must be declared after it. The month is converted for the
    // statements, while result_ keeps the caller's month.
    const Raw voucherCondition_{Sql(u"FISNO = %1 AND YIL_KODU = %2 AND AY_KODU = %3", voucher_.number, voucher_.year,
                                    ToDBMonth(voucher_.month))};
};

VoucherRounding VoucherBalancer::Run() {
    result_ = {.year = voucher_.year, .month = voucher_.month, .number = voucher_.number};
    if (!voucher_.parameters)
        ownParameters_.Find(
            Sql(u"SELECT PRM.*,M1.HS_ADI BYUVHESISIM, M2.HS_ADI AYUVHESISIM FROM TBLMUHAPRM PRM INNER JOIN "
                "TBLSUBELER SB ON (PRM.ISLETME_KODU = SB.ISLETME_KODU) LEFT OUTER JOIN TBLMUPLAN M1 ON "
                "(M1.HESAP_KODU = PRM.YUVHESAPKODU) LEFT OUTER JOIN TBLMUPLAN M2 ON (M2.HESAP_KODU = "
                "PRM.AYUVHESAPKODU) WHERE SB.SUBE_KODU = %1",
                voucher_.branch));
    if (voucher_.replacesBalancingLines) {
        // Earlier balancing lines must go before the totals are read, or they would hide the
        // difference. The remaining amounts are rounded first too, so that the totals are those of
        // the stored lines.
        ChangeVoucher(Sql(u"DELETE FROM TBLMUHFIS WHERE %1 AND YEDEK6 = 1", voucherCondition_));
        ChangeVoucher(Sql(u"UPDATE TBLMUHFIS SET TUTAR = ROUND(TUTAR,%1) WHERE %2", decimals_, voucherCondition_));
    }
    // If nothing may be changed, earlier balancing lines can still be there, so the condition
    // leaves them out of the totals.
    lines_.Find(
        Sql(u"SELECT SUM(CASE WHEN BA = '1' THEN TUTAR ELSE 0 END) BTOP, SUM(CASE WHEN BA = '2' THEN TUTAR "
            "ELSE 0 END) ATOP, MAX(SIRA) MSIRA, MIN(SIRA) MINS FROM TBLMUHFIS WHERE %1%2",
            voucherCondition_, Raw(voucher_.changesVoucher ? u""_s : u" AND (YEDEK6 IS NULL OR YEDEK6<>1)"_s)));
    // Rounding removes the noise of floating-point sums, which makes the comparison with 0 work. A
    // debit of 100.00 and a credit of 99.98 give 0.02.
    result_.difference = RoundDecimal(lines_.AmountOf(u"BTOP") - lines_.AmountOf(u"ATOP"), decimals_);
    if (result_.difference == 0) return NothingToBalance;
    // A difference equal to the limit is still balanced: with a limit of 0.05, 0.05 passes and
    // 0.06 doesn't. The caller finds the difference in result_ either way.
    if (RoundDecimal(Parameters().AmountOf(u"MAXYUVTUT"), decimals_) < std::abs(result_.difference))
        return DifferenceTooLarge;
    if (Parameters().NumberOf(u"YUVYONTEM") == 0)
        InsertRoundingLine(lines_.NumberOf(u"MINS"), lines_.NumberOf(u"MSIRA"));
    else
        AdjustRoundingLine();
    return VoucherBalanced;
}

void VoucherBalancer::Refuse(int text) const {
    const auto line = [](int number) { return GetTextById(number, AccountingModule); };
    RaiseWarning(line(text) + u"\r\n"_s + line(1866) + QString::number(voucher_.month) + u"\r\n"_s + line(1867) +
                 voucher_.number);
}

void VoucherBalancer::InsertRoundingLine(int first, int last) {
    constexpr int highestLine = 32767, noFreeLine = 1865, noAccount = 1868;
    // The new line gets the number last + 1, which may not exceed the highest one.
    if (last == highestLine) Refuse(noFreeLine);
    const bool isDebit = SideToIncrease() == u'1';
    // A difference of 0.02 needs more credit and takes AYUVHESAPKODU; -0.02 needs more debit and
    // takes YUVHESAPKODU.
    const QString account = Parameters().TextOf(isDebit ? u"YUVHESAPKODU" : u"AYUVHESAPKODU");
    const QString name = Parameters().TextOf(isDebit ? u"BYUVHESISIM" : u"AYUVHESISIM").left(100);
    if (account.trimmed().isEmpty()) RaiseWarning(GetTextById(noAccount, AccountingModule));
    // Copies the date, project and other columns from the voucher's first line, and adds its own
    // account, side and amount. YEDEK6 = 1 marks the line as a balancing line, by which Run later
    // finds it to delete it or leave it out.
    ChangeVoucher(
        Sql(u"INSERT INTO TBLMUHFIS (YIL_KODU,AY_KODU,FISNO,SIRA,HES_KOD,TARIH,BA,ACIKLAMA,TUTAR,MIKTAR,REF_KOD,"
            "ACIKLAMA2,DOVIZTIP,DOVIZTUT,FIRMADOVTIP,FIRMADOVTUT,UPDATEKODU,EVRAKTARIHI,HESAPISMI,YONTEM,ENTEGREFKEY,"
            "KAYITYAPANKUL,KAYITTARIHI,YEDEK5,PROJE_KODU,SUBE_KODU,SUBELI,YEDEK6,GUID,ISLEMSIRANO,KAYITSEKLI,MGECDK) "
            "SELECT YIL_KODU,AY_KODU,FISNO,%1,%2,TARIH,%3,%4,%5,0,REF_KOD,NULL,0,0,0,0,UPDATEKODU,EVRAKTARIHI,%6,"
            "YONTEM,%7,%8,%9,YEDEK5,PROJE_KODU,%10,'E',1,GUID,ISLEMSIRANO,KAYITSEKLI,MGECDK FROM TBLMUHFIS WHERE %11 "
            "AND SIRA = %12",
            last + 1, account, SideToIncrease(), name, std::abs(result_.difference), name.left(50),
            Raw(voucher_.copiesReference ? u"ENTEGREFKEY"_s : u"NULL"_s), Session().Zelvar_User_Name(),
            SqlDate(Now(), true), voucher_.branch, voucherCondition_, first));
    result_.line = last + 1;
    result_.account = account;
    result_.description = name.left(50);
}

int VoucherBalancer::FindFirstLineOfSide(const QString& condition) {
    // Reuses lines_, so the totals that Run read are gone afterwards. The caller takes a result of
    // 0 as no line.
    lines_.Find(Sql(u"SELECT MIN(SIRA) SIRA FROM TBLMUHFIS WHERE %1 AND BA = %2%3", voucherCondition_, SideToIncrease(),
                    Raw(condition)));
    return lines_.NumberOf(u"SIRA");
}

void VoucherBalancer::AdjustRoundingLine() {
    constexpr int noLine = 1869;
    // Tries the masks by number and stops at the first that finds a line on the side to increase.
    for (int i = 1; i <= 10 && result_.line == 0; ++i) {
        const QString mask = Parameters().TextOf(u"YUVHESMASKE"_s + QString::number(i));
        // A mask of digits and hyphens is a full account and must match exactly. Another
        // character, as in 770%, makes it a LIKE pattern.
        const bool isPattern = std::ranges::any_of(mask, [](QChar c) { return c != u'-' && !c.isDigit(); });
        if (!mask.isEmpty())
            result_.line = FindFirstLineOfSide(Sql(isPattern ? u" AND HES_KOD LIKE %1" : u" AND HES_KOD = %1", mask));
    }
    // Without a match, the first line of that side takes the difference, whatever its account. If
    // the voucher has debit lines only, there is no credit line to raise, and it is refused.
    if (result_.line == 0) result_.line = FindFirstLineOfSide({});
    if (result_.line == 0) Refuse(noLine);
    // The side was chosen so that its amount must grow, hence the absolute value: 250.00 becomes
    // 250.02. The account and description in result_ stay empty in this method.
    ChangeVoucher(Sql(u"UPDATE TBLMUHFIS SET TUTAR = ROUND(TUTAR + %1,%2) WHERE %3 AND SIRA = %4",
                      std::abs(result_.difference), decimals_, voucherCondition_, result_.line));
}

}  // namespace

VoucherRounding RoundVoucher(const PConnect_Rec& books, const VoucherToRound& voucher, TMuhFisYuvRec& result) {
    return VoucherBalancer(books, voucher, result).Run();
}
