/*
 * Gathers the accounting lines of one payroll as rows of MUHAGEC under a single key and then posts
 * them as a voucher. The constructor clears what an earlier transfer left behind; callers then get
 * a line from DebitLine or CreditLine, fill in the amount and pass it to WriteStagingLine. Finish
 * must follow once the employees are staged: it spreads the extra amount, rounds the rows and
 * books a small difference, before PostStagedLines reads the rows back. Debits are positive and
 * credits negative, so a plain sum shows the imbalance. Amounts without an account are not written
 * but gathered for a report to the clerk.
 */
#include "module/accounting/staged_journal.h"

#include <numeric>

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/vouchers/procedure_arguments.h"
#include "module/common/batch_run.h"
#include "module/common/employee_list.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/whole_cents.h"

namespace {

// Finish books the rest of the rounding here, on the same item that LiabilityOf uses for an
// employee's rounding.
constexpr ItemKey RoundingItem{Liability, 11};

void Append(QString& description, const QString& addition) {
    if (!addition.isEmpty()) description += u' ' + addition;
}

// The order of the codes is their priority. The result is empty if none is given.
QString FirstNonEmpty(std::initializer_list<QString> codes) {
    const auto given = std::ranges::find_if_not(codes, &QString::isEmpty);
    return given == codes.end() ? QString() : *given;
}

QString PickAccountCode(const ItemAccount& mapping, const TransferredEmployee* employee) {
    // The account for the minimum wage is optional: if it is empty, or no employee is given, the
    // general account of the item applies.
    return FirstNonEmpty(
        {employee && employee->earnsMinimumWage ? mapping.minimumWageAccount : QString(), mapping.account});
}

QString Money(double amount) { return FormatFloatText(amount, AmountDecimals()); }

QString EmployeeNumbersText(const QStringList& employees) { return u"Sicil No : "_s + EmployeeListText(employees); }

Enteg_rec FillEntegRec(const TMuhXQuery& row) {
    // Some fields differ from their columns by more than case: yedek comes from YEDEK1, yedek1
    // from YEDEK2 and VadeGunu from YEDEK8.
    return {.MGecDK = row.TextOf(u"MGECDK"),
            .Ks_Kod = row.TextOf(u"KS_KOD"),
            .Tarih = row.DateOf(u"TARIH"),
            .Kod = row.TextOf(u"KOD"),
            .Aciklama = row.TextOf(u"ACIKLAMA"),
            .Miktar = row.AmountOf(u"MIKTAR"),
            .Tutar = row.AmountOf(u"TUTAR"),
            .Kull_Id = row.NumberOf(u"KULL_ID"),
            .EvrakTarihi = row.DateOf(u"EVRAKTARIHI"),
            .MuhRefKod = row.TextOf(u"MUHREFKOD"),
            .RefKod = row.TextOf(u"REFKOD"),
            .EntegrefKey = row.TextOf(u"ENTEGREFKEY"),
            .KayitTipi = row.NumberOf(u"KAYITTIPI"),
            .Doviz_Tipi = row.NumberOf(u"DOVIZ_TIPI"),
            .DovTut = row.AmountOf(u"DOVTUT"),
            .Update_kodu = row.LetterOf(u"UPDATE_KODU"),
            .modulchoice = row.TextOf(u"MODULCHOICE"),
            .yontem = row.LetterOf(u"YONTEM"),
            .yedek = row.TextOf(u"YEDEK1"),
            .proje_kodu = row.TextOf(u"PROJE_KODU"),
            .yedek1 = row.TextOf(u"YEDEK2"),
            .VadeGunu = row.NumberOf(u"YEDEK8"),
            .Yedek5 = row.LetterOf(u"YEDEK5"),
            .Yedek9 = row.NumberOf(u"YEDEK9"),
            .Sube_Kodu = row.TextOf(u"SUBE_KODU")};
}

}  // namespace

std::vector<double> SplitByWeights(double amount, const std::vector<double>& weights) {
    // This is the divisor below, so the caller must make sure that the weights don't add up to 0.
    const double whole = std::reduce(weights.begin(), weights.end());
    std::vector<double> shares;
    double left = amount;
    for (const double weight : weights) {
        // The last share takes what is left, so the shares add up to the amount. With two
        // decimals, 100 split by the weights 1, 1, 1 gives 33.33, 33.33 and 33.34.
        shares.push_back(shares.size() + 1 < weights.size() ? RoundAmount(amount * weight / whole) : left);
        // Removes the binary noise of the subtraction, which would otherwise end up in the last
        // share.
        left = RoundDecimal(left - shares.back(), 8);
    }
    return shares;
}

// `keys` must not be empty: the rows of this transfer are written under its last key.
StagedJournal::StagedJournal(BatchRun& run, const TransferredPayroll& payroll, const TransferOptions& options,
                             CompanyBooks& books, const QStringList& keys)
    : run_(run),
      payroll_(payroll),
      options_(options),
      books_(books),
      key_(keys.last()),
      ownRowsCondition_(StagedRowsCondition(key_)),
      mappings_(payroll.Month().company),
      tracksProjects_(Session().Proje_Uygulamasi() == u'E'),
      creditsWithEmployeesReference_(ReadPrgParamFlag(u"ENTEGRASYON"_s, u"PERSONELALACAKREFERANS"_s)) {
    // From now on the procedure calls are collected, and they reach the database with SendLines.
    muhageckayit.Collects = true;
    run.Show(u"ÇALIŞIYOR !... ESKİ ENTEGRASYON KAYITLARI SİLİNİYOR."_s);
    // Deletes the details of lines without an employee ("PROV."), of the employees in this payroll
    // and of numbers that the company no longer has. A wage code narrows the second group, so the
    // details of employees with other codes survive.
    ExecuteSql(
        Sql(u"DELETE FROM MUHDETAY WHERE %1 AND (SICILNO = 'PROV.' OR SICILNO IN (SELECT M.SICILNO FROM SICILAY "
            "M WHERE %2%3) OR SICILNO NOT IN (SELECT S.SICILNO FROM SICIL S WHERE S.ISYERI = %4))",
            payroll.Current().ConditionOfAllParts(), payroll.Month().Condition(u"M"),
            Raw(options.wageCode.isEmpty() ? QString() : Sql(u" AND M.HESAPKODU = %1", options.wageCode)),
            payroll.Month().company));
    // Remembered for WriteStagingLine, which marks the rows as changed instead of new if there was
    // an earlier transfer.
    entegbulundu = books.RemoveOldTransfer();
}

void StagedJournal::DeleteStagedRows(const QStringList& keys) {
    for (const QString& key : keys) ExecuteSql(Sql(u"DELETE FROM MUHAGEC WHERE %1", StagedRowsCondition(key)));
}

Raw StagedJournal::StagedRowsCondition(const QString& key) {
    // Rows with the same key but without a TIP are left alone, both when deleting and when reading
    // back.
    return {Sql(u"ENTEGREFKEY = %1 AND TIP IS NOT NULL", key)};
}

// --- Accounts of a line ---

StagingLine StagedJournal::NewStagingLine(ItemKey item) const {
    // The descriptions are searched in accounting, where the month names have no Turkish letters.
    static const QStringList months =
        u"OCAK SUBAT MART NISAN MAYIS HAZIRAN TEMMUZ AGUSTOS EYLUL EKIM KASIM ARALIK"_s.split(u' ');
    const YearMonth month = payroll_.Month();
    // March 2024 gives "MART/2024", followed by FARKI for a difference payroll.
    return {.item = item,
            .description = months[month.month - 1] + u'/' + QString::number(month.year) +
                           (options_.difference ? u" FARKI "_s : QString())};
}

// An item with "PROV" in its name is a provision, which is booked separately if the options say so.
void StagedJournal::ApplyProvisionRule(StagingLine& line) const {
    const bool isPayItem = line.item.kind >= Earning && line.item.kind < EmployerCost;
    if (!options_.booksProvisionsSeparately || !isPayItem || !mappings_.NameOf(line.item).contains(u"PROV")) return;
    line.isProvision = true;
    // Overrides the flag of the mapping, so this method must be called after that flag is set.
    line.summedFlag = u"H"_s;
}

StagingLine StagedJournal::DebitLine(const TransferredEmployee* employee, ItemKey item, const QString& centre,
                                     const QString& project) const {
    StagingLine line = NewStagingLine(item);
    const ItemAccount* mapping = mappings_.DebitAccount(item, centre);
    line.centre = centre;
    line.project = project;
    // The employee's own reference wins over that of the mapping, and the cost centre is the last
    // resort.
    line.reference =
        FirstNonEmpty({employee ? employee->reference : QString(), mapping ? mapping->reference : QString(), centre});
    Append(line.description, mapping ? mapping->description : mappings_.NameOf(item));
    // The line goes back without an account. Unless the caller sets one, WriteStagingLine counts
    // its amount as unbooked.
    if (!mapping) return line;
    line.account = PickAccountCode(*mapping, employee);
    line.summedFlag = mapping->summedFlag;
    // Items 1 and 4 are the ones that EmployerCostOf fills with the premium, for pensioners and
    // for the others.
    line.isEmployerPremium = item.kind == EmployerCost && (item.number == 1 || item.number == 4);
    ApplyProvisionRule(line);
    return line;
}

StagingLine StagedJournal::CreditLine(const TransferredEmployee* employee, ItemKey item) const {
    StagingLine line = NewStagingLine(item);
    const ItemAccount mapping = mappings_.CreditAccount(item) ? *mappings_.CreditAccount(item) : ItemAccount();
    const OwnAccount own = employee ? mappings_.OwnAccountOf(item, employee->number) : OwnAccount();
    if (employee) line.project = employee->project;
    // Settings for this employee go before those of the item; the reference, description and flag
    // below follow the same order.
    line.account = FirstNonEmpty({own.account, PickAccountCode(mapping, employee)});
    line.reference =
        FirstNonEmpty({own.reference, employee && creditsWithEmployeesReference_ ? employee->reference : QString(),
                       mapping.reference});
    // Must happen before the next step extends line.description, or the text for the current
    // account would contain the item's description as well.
    if (!own.currentAccountDescription.isEmpty())
        line.currentAccountDescription = line.description + u' ' + own.currentAccountDescription;
    Append(line.description, FirstNonEmpty({own.description, mapping.description}));
    line.summedFlag = FirstNonEmpty({own.summedFlag, mapping.summedFlag});
    ApplyProvisionRule(line);
    return line;
}

bool StagedJournal::CreditCurrentAccount(StagingLine& line, const QString& code) {
    const CurrentAccount* current = books_.FindCurrentAccount(code);
    // The line is still unchanged here, so the caller can use the code as an account in the chart
    // instead.
    if (!current) return false;
    line.account = current->account;
    if (line.account.isEmpty()) return true;  // without an account, no line is booked, so nothing is credited
    const ChartAccount& account = books_.Account(line.account);
    // A credit is negative on the line but positive on the current account. The caller must have
    // set the amount already, and still has to write the line itself.
    const double amount = RoundAmount(-line.amount);
    books_.PostCurrentAccountLine({.code = current->code,
                                   .description = FirstNonEmpty({line.currentAccountDescription, line.description}),
                                   .amount = amount,
                                   .currency = account.currency,
                                   .currencyAmount = account.ConvertToCurrency(amount),
                                   .project = tracksProjects_ ? line.project : QString()});
    return true;
}

// --- Writing and posting the lines ---

void StagedJournal::WriteStagingLine(const TransferredEmployee* employee, const StagingLine& l) {
    // Ignores amounts far below a cent, which only remain from rounding errors.
    if (std::abs(l.amount) < 1e-6) return;
    if (l.account.isEmpty()) {
        // Amounts are summed per item and centre, so that the clerk gets one message for each
        // missing account.
        UnbookedAmount& unbooked = unbooked_[{l.item, l.centre}];
        // Comparing with the last number is enough because the employees are staged one after the
        // other, so repeated lines of one employee follow each other.
        if (employee && !unbooked.employees.endsWith(employee->number)) unbooked.employees.append(employee->number);
        unbooked.amount += l.amount;
        return;
    }
    const QString reference = FirstNonEmpty({l.reference, u"ALACAK"_s});
    // Sums the costs per reference and account. They are the weights for DistributeExtraAmount,
    // and unbooked lines have already left the method.
    if (l.sharesExtraCost) costs_[{reference, l.account}] += l.amount;

    // The row is filed under the current month, while its description names the month of the
    // payroll. The two can differ for a difference payroll.
    const CompanyMonth& current = payroll_.Current();
    const ChartAccount& account = books_.Account(l.account);
    const Argument day = Argument::Date(options_.date);
    // The arguments of the procedure below are matched by position, so a new one has to stand
    // exactly where the procedure expects it.
    const auto yesNo = [](bool value) { return value ? u"E" : u"H"; };
    // clang-format off
    RunProcedure(muhageckayit, u"MUHAGECKAYIT "_s, {
        current.company, employee ? employee->number : u"PROV."_s, current.year, current.month,
        employee ? employee->wageCode : options_.wageCode, employee ? employee->workerKind : u"I"_s,
        books_.Branch(), u"DD", books_.CashBox(), day, l.account, l.description.left(100), /* quantity */ 0.0, l.amount,
        options_.user, day, reference, /* operation */ u"", key_, int(entegbulundu ? StagedChanged : StagedNew),
        account.currency, account.ConvertToCurrency(l.amount), u"", u"MIRVALEN MUHASEBE ENTEGRASYON", u"E", /* corrected on */ u"",
        /* the ten spare ones */ u"", u"", 0.0, 0.0, u"", u"", 0, 0, 0, u"",
        tracksProjects_ ? l.project : u"99999999"_s, yesNo(l.isEmployerPremium), yesNo(l.isProvision), l.item.kind,
        l.item.number, l.summedFlag, account.name.left(50),
        l.isFromAttendance ? l.centre : IsSqlServer() ? QString() : u"999999999999999"_s});
    // clang-format on
}

void StagedJournal::DistributeExtraAmount() {
    const ExtraCost& extra = options_.extra;
    std::vector<double> weights;
    for (const auto& [group, cost] : costs_) weights.push_back(cost);
    // Without costs there is nothing to divide by. Leaving here also skips the counterpart, so the
    // journal stays balanced.
    if (extra.amount == 0 || RoundAmount(std::reduce(weights.begin(), weights.end())) == 0) return;

    // The names and cost centres of "other" costs are stored under the kind of the deductions.
    const ItemKey named{std::min<int>(extra.expense.kind, Deduction), extra.expense.number};
    const QString name = mappings_.NameOf(named);
    // An extra amount of 300 on costs of 1000 and 2000 gives the shares 100 and 200.
    const std::vector<double> shares = SplitByWeights(extra.amount, weights);
    // The shares belong to the costs by position, so costs_ must not change between collecting the
    // weights and this loop.
    for (auto share = shares.begin(); const auto& [group, cost] : costs_) {
        // The reference of the group serves as the centre for finding the mapping, but the account
        // is then replaced by the one that carries the original cost.
        StagingLine line = DebitLine(nullptr, extra.expense, group.first, {});
        line.amount = *share++;
        line.account = group.second;
        line.summedFlag = u"H"_s;
        if (name.isEmpty() || !line.description.contains(name))
            Append(line.description, FirstNonEmpty({name, u"Diğer"_s}));
        // Decided again from the name found above, because ApplyProvisionRule passes over the
        // employer's costs.
        line.isProvision = options_.booksProvisionsSeparately && name.contains(u"PROV");
        WriteStagingLine(nullptr, line);
    }
    StagingLine counterpart = CreditLine(nullptr, extra.counterpart);
    // A fixed centre in the cost rule also becomes the reference of the counterpart.
    if (const CostRule& rule = mappings_.Rule(named); rule.kind == CostRule::FixedCentre)
        counterpart.reference = rule.centre;
    counterpart.isProvision = false;
    counterpart.summedFlag = u"E"_s;
    // The shares add up to the whole amount, so this single credit balances them.
    counterpart.amount = -extra.amount;
    WriteStagingLine(nullptr, counterpart);
}

double StagedJournal::Imbalance() const {
    // Sums the rows in the database, so lines that are collected but not yet sent would be missed.
    // Call SendLines first.
    return RoundAmount(ReadNumber(Sql(u"SELECT SUM(TUTAR) FROM MUHAGEC WHERE %1", ownRowsCondition_)));
}

void StagedJournal::Finish() {
    DistributeExtraAmount();
    SendLines();
    // Rounding row by row can unbalance the journal: 10.004 + 10.004 - 20.008 is 0, but 10.00 +
    // 10.00 - 20.01 is -0.01. That is why the imbalance is measured after this step.
    ExecuteSql(Sql(u"UPDATE MUHAGEC SET TUTAR = %1 WHERE %2", InWholeCents(u"TUTAR"_s), ownRowsCondition_));
    // A larger imbalance stays in the rows instead of being hidden on the rounding account. An
    // imbalance of 0 gets no line, since WriteStagingLine drops such amounts.
    if (const double imbalance = Imbalance(); std::abs(imbalance) <= options_.maxRounding) {
        StagingLine line = CreditLine(nullptr, RoundingItem);
        line.amount = -imbalance;
        WriteStagingLine(nullptr, line);
        // The rounding line was only collected as well, so it needs a second sending.
        SendLines();
    }
}

// Returns one line for each cause, however many employees it affects, since a message has room for few lines.
QStringList StagedJournal::Omissions() const {
    constexpr qsizetype most = 8;
    QStringList lines;
    // Employees who were left out come first, so they are the last to be cut off by the limit
    // below.
    for (const auto& [why, employees] : leftOut_) lines << why + u' ' + EmployeeNumbersText(employees);
    for (const auto& [place, unbooked] : unbooked_) {
        const auto& [item, centre] = place;
        QStringList parts;
        if (!unbooked.employees.isEmpty()) parts << EmployeeNumbersText(unbooked.employees);
        if (!centre.isEmpty()) parts << PayrollText(590) + u" :"_s + centre;
        parts << PayrollText(1744) + QString::number(item.kind) << PayrollText(1745) + QString::number(item.number);
        if (const QString name = mappings_.NameOf(item); !name.isEmpty()) parts << u'(' + name + u')';
        lines << (parts << PayrollText(1746) + u"tanımsız"_s << PayrollText(1747) + Money(unbooked.amount)).join(u' ');
    }
    if (lines.size() <= most) return lines;
    // With 11 causes, the first 8 are listed and a ninth line says that 3 more exist.
    return lines.first(most) << u"... ve muhasebe hesabı tanımlanmamış %1 kalem daha."_s.arg(lines.size() - most);
}

void StagedJournal::PostStagedLines() {
    // Composed before posting, because both the error and the note need it.
    const QStringList omissions = Omissions();
    try {
        Post();
    } catch (Exception& error) {
        // Accounting usually refuses a voucher because an account is missing, so the error also lists the omissions.
        error.SetMessage((QStringList{error.Message()} + omissions).join(u"\r\n"));
        // Rethrows the same exception, which now carries the longer message.
        throw;
    }
    // All omissions form a single note, so that there is room for the notes of the next company.
    if (!omissions.isEmpty()) run_.Note(WithCompanyCode(payroll_.Month().company, omissions.join(u"\r\n")));
}

void StagedJournal::Post() {
    constexpr int started = 1732, done = 1734;
    const QString& company = payroll_.Month().company;
    std::vector<Enteg_rec> lines;
    TMuhXQuery row(std::nullopt);
    row.RecSQL(
        Sql(u"SELECT * FROM MUHAGEC WHERE %1 ORDER BY TIP, SIRA_NO, KOD, MUHREFKOD, SICILNO", ownRowsCondition_));
    // The rows are copied to memory first, since they may be deleted before the voucher is posted.
    for (; !row.Eof(); row.Next()) lines.push_back(FillEntegRec(row));
    // An empty list is reported but doesn't end the method: if the books can be reached, they
    // still get the empty list.
    if (lines.empty())
        run_.Note(
            company +
            u" işyerinde muhasebeye aktarılacak kayıt bulunamadı. Daha önce yapılmış aktarım varsa geri alındı."_s);
    else if (!books_.CanPost())
        run_.Note(company +
                  u" işyerinin kayıtları hazırlandı, ama muhasebeye gönderilmedi: muhasebe bağlantısı tanımlı değil "
                  "ya da kapalı. Gönderilmesi gerekiyorsa sistem yöneticinize başvurunuz."_s);
    // The staged rows stay in MUHAGEC in this case, because they are deleted further down.
    if (!books_.CanPost()) return;

    WriteInternalLog(u"MIRVALEN"_s, PayrollText(started));
    // If both use the same database, the accounting module would post these rows in addition to the voucher, so they
    // are deleted.
    if (books_.AreInPayrollDatabase()) DeleteStagedRows({key_});
    books_.Post(std::move(lines));
    WriteInternalLog(u"Mirvalen"_s, PayrollText(done));
}
