// What is done and compared each month.

#include "module/office/tests/office.h"

#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "framework/database/database_files.h"
#include "framework/database/new_company.h"
#include "framework/database/sample_books.h"
#include "module/common/parameter_row.h"

namespace {

// The condition comes from CompanyMonth, so an employee counts as soon as he has a SICILAY row in
// that company and month, whether or not anything was earned.
QStringList EmployeesOf(const CompanyMonth& month) {
    QStringList numbers;
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition())))
        numbers.append(Text(row, u"SICILNO"));
    return numbers;
}

// Looks at days and gross alone, so an entry that holds nothing but deductions counts as empty
// too.
bool IsEmpty(const Figures& figures) { return figures[u"days"_s] == 0 && figures[u"gross"_s] == 0; }

}  // namespace

// The companies must exist before the log-in, and the bank 064 with its branch 1044 before the
// first Hire, which gives each employee an account there. The last two steps go straight to the
// clerk: while this constructor runs, a derived class doesn't exist yet and its Do couldn't be
// reached.
Office::Office(YearMonth first, YearMonth others) {
    const auto payroll = Connect(PayrollFile);
    CreateCompany(*payroll, {.code = u"01"_s, .title = u"YENİ A.Ş."_s, .year = first.year, .month = first.month});
    for (const QString& code : {u"02"_s, u"00"_s})
        CreateCompany(*payroll, {.code = code,
                                 .title = u"YENİ A.Ş. "_s + code,
                                 .year = others.year,
                                 .month = others.month,
                                 .isHeadOffice = code == u"00"});
    // The windows for these belong to other modules of the suite.
    payroll->Execute(ReadDatabaseFile(u"sample/subjects/accounts.sql"_s));
    CreateSampleBooks(*Connect(BooksFile));
    UseSampleBooks(*payroll, Path(BooksFile));

    LogIn(u"01"_s);
    User().Do({9, u"BankaKodu=064; BankaIsim=DENEME BANKASI; F5"_s});
    User().Do({10, u"BankaKodu=064; SubeKodu=1044; SubeIsim=MODA; F5"_s});
}

// Members are destroyed in reverse order of declaration, so the clerk goes before folder_, whose
// destructor deletes the directory with the databases.
Office::~Office() = default;

std::unique_ptr<SqlDriver> Office::Connect(const QString& file) const {
    return SqlDrivers::Open(
        ConnectionSettings::Parse(u"Provider=Embedded;Definition=company;User ID=DENEME;Data Source="_s + Path(file)));
}

// Replaces the clerk, and emplace destroys the old one first. Dialect is read here, so a change to
// it has no effect until the next log-in.
void Office::LogIn(const QString& company) {
    company_ = company;
    clerk_.emplace(Path(PayrollFile), company_, Dialect);
}

// The company code ends the file number: 01 gets 1234501 and 02 gets 1234502.
void Office::SetUpCompany() {
    Do({1, u"ssk_meslek=4711; ssk_dosyano=12345%1; ssk_il=034; ssk_ilce=16; ssk_no=89; V_HESAPNO=6340000019; F5"_s.arg(
               company_)});
}

// The card comes first, since the wage and the bank account refer to its number. `card` and `wage`
// are further entries in the notation of a step, and `card` may be empty.
void Office::Hire(const QString& employee, const QString& card, const QString& wage) {
    Do({22, u"sicil_no=%1; adi=AYŞE; soyadi=IŞIK; detay_kod=GENEL; %2; Mernisno=%3; dog_tarih=01011990; F5"_s.arg(
                employee, card, IdentityNumberOf(employee))});
    // A gross worked back from an agreed net can miss it by a cent, so the message about 0,01 TL
    // is accepted as well as none.
    Do({206, u"sicil_no=%1; %2; F5"_s.arg(employee, wage), u"^$|en yakın brüt 0,01 TL"_s});
    Do({75, u"SicNo=%1; BnkKod1=064; SubKod1=1044; HesKod1=%2; F5"_s.arg(employee, AccountOf(employee))});
}

// One form is led from employee to employee and read after each. Program 24 shows the open month
// and gets no choice, while other programs are told month and year. For program 24, entries
// without days and gross are dropped at the end, unless earlierParts_ has the employee.
Payroll Office::Shown(int program, YearMonth month) {
    Payroll paid;
    const QString choice = program == 24 ? QString() : u"Ay=%1; Yil=%2"_s.arg(month.month).arg(month.year);
    User().Do({program, choice, isInParts_ ? u"^$|"_s + MissingDays : QString()}, [&](TForm& form) {
        for (const QString& employee : EmployeesOf({month, company_})) {
            User().GoOn(form, u"SicNo="_s + employee);
            paid[employee] = ReadEntryWindow(form);
        }
    });
    // Whose later entry is known has an empty month before it.
    if (program == 24)
        erase_if(paid, [this](const auto& of) { return IsEmpty(of.value()) && !earlierParts_.contains(of.key()); });
    return paid;
}

// The summary is the program after the payslips: 142 after 141, and 114 after 113. All three
// outputs are held against the same payroll.
void Office::ExpectSheets(int payslips, int list, const QString& options, const Payroll& paid) {
    // Who has a month has a payslip, even an empty one.
    const QString ofPaid = payslips == 141 ? u"CBZeroPuantajBas; "_s + options : options;
    User().Do({payslips, ofPaid}, [&](TForm& form) { ExpectAgreement("payslips", ReadPayslips(form), paid); });
    User().Do({payslips + 1, ofPaid}, [&](TForm& form) { ExpectAgreement("summary", ReadPayslips(form), paid); });
    User().Do({list, options}, [&](TForm& form) { ExpectAgreement("register", ReadRegister(form), paid); });
}

// `run` has to precede program 79, whose file is read back here. `figure` names what was paid out:
// the net as a rule, the deductions for advances.
void Office::ExpectBankFile(const Step& run, const Payroll& paid, const QString& figure) {
    const QString file = Path(BankFile);
    Do(run);
    Do({79,
        u"banka_kodu=064; firma_kodu=56789; firma_sube_kodu=1234; firma_hesap_kodu=9876543; text_ismi=%1; "
        "BankList=TL - İş Bankası; RaporBtn1"_s.arg(file),
        u"Aktarılan Tutar"_s});
    // A leaver's debts can exceed his last pay.
    Payroll owed = paid;
    // A net of -1500 is expected as 0 in the file. The change is made in a copy, because the
    // caller goes on comparing `paid` with other outputs.
    for (Figures& figures : owed) figures[figure] = std::max<Cents>(0, figures[figure]);
    ExpectAgreement("bank file", ReadBankFile(file, figure), owed);
}

void Office::ExpectDeclaration(int program, const QString& options, const Payroll& paid) {
    const QString xml = Path(u"bildirge.xml"_s), text = Path(u"bildirge.txt"_s);
    // Anchored at both ends, so a warning before or after the file name doesn't match.
    const QString onlyTheFile = u"^İşlem tamamlandı\\.\\s+Dosya : \\S+$"_s;
    User().Do({program, u"%1; rgEBildirgeFormat=0; Ebildirge=%2; RaporBtn1"_s.arg(options, xml), onlyTheFile});
    ExpectAgreement("e-declaration", ReadDeclarationXml(xml), paid);
    User().Do({program, u"%1; rgEBildirgeFormat=1; Ebildirge=%2; RaporBtn1"_s.arg(options, text), onlyTheFile});
    ExpectAgreement("e-declaration with taxes", ReadDeclarationText(text), paid);
}

// Against the sum of all payrolls, so that a voucher that replaced another one, or stands twice, shows.
void Office::ExpectBooks(const Step& voucher, const Payroll& paid) {
    Do(voucher);
    // booked_ stands for the whole content of the books. If they held 100 and this payroll brings
    // 40, they must now come to 140. Afterwards the sum that was read, not the expected one,
    // becomes the start for the next voucher.
    booked_ += paid;
    const Payroll books = ReadBooks(*Connect(BooksFile));
    ExpectAgreement("voucher", books, booked_);
    booked_ = {{u"those before"_s, books[Everybody]}};  // a fault is told once
}

// isInParts_ is set just while the window is read, where a message about missing days is then
// accepted. Program 50 follows the outputs, which need the part still open.
Payroll Office::PayPartOfMonth() {
    SCOPED_TRACE("the first part");
    isInParts_ = true;
    earlierParts_ = Shown(24, CompanyMonth::Current());
    isInParts_ = false;
    ExpectSheets(141, 140, {}, earlierParts_);
    ExpectBankFile(BankRun, earlierParts_);
    Do({50, u"Tamambn"_s});
    // This figure is a running total. FinishMonth adds the parts to the rest of the month, and
    // would count it twice if it stayed.
    for (Figures& figures : earlierParts_) figures.remove(u"year's tax base"_s);
    return earlierParts_;
}

void Office::PayAdvances() {
    Payroll advances = Shown(24, CompanyMonth::Current());
    ExpectBankFile({78, u"ne=1; tamambn"_s}, advances, u"deductions"_s);
}

Payroll Office::PayDifference(YearMonth month) {
    SCOPED_TRACE(testing::Message() << "the difference of month " << month.month);
    const auto in = [month](const char* choice) { return QString::fromUtf8(choice).arg(month.month).arg(month.year); };
    Do({110, in("Ay=%1; Yil=%2; Tamam"), u"^$|yeniden işe girenlerin"_s});
    // For those who left before the current month, SICGV_MAT is added to the window's figure. It
    // is in lira, so it is multiplied by 100 and rounded, as 0.29 * 100 would otherwise be cut to
    // 28 cents.
    Payroll paid = Shown(111, month);
    // The window doesn't tell what a leaver's year had brought.
    for (const auto& [employee, figures] : paid.asKeyValueRange())
        figures[u"year's tax base"_s] += std::llround(
            100 * ReadNumber(Sql(u"SELECT SICGV_MAT FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2 AND CIKISTAR < %3",
                                 company_, employee, SqlDate(CompanyMonth::Current().FirstDay()))));
    Do({116, in("Ay=%1; yil=%2; Tamam")});
    ExpectSheets(113, 112, in("f_ay=%1; f_yil=%2"), paid);
    ExpectBankFile({115, in("Ay=%1; Yil=%2; Tamam")}, paid);
    ExpectDeclaration(248, in("fay=%1; fyil=%2"), paid);
    ExpectBooks({234, in("nedtFarkAy=%1; nedtFarkYil=%2; TamamBn")}, paid);
    Do({117, in("Ay=%1; Yil=%2; Tamam")});
    return paid;
}

// `paid` must be what FinishMonth returned, with its parts, since that is what was booked. Its
// negative keeps the expected sum right when the month is booked again: 100 - 100 + 100 is 100,
// while a voucher that stood twice would give 200.
void Office::OpenAgain(const Payroll& paid) {
    Do({51, u"TamamBn"_s});
    for (const Figures& figures : paid)
        for (const auto& [name, cents] : figures.asKeyValueRange()) booked_[u"taken back"_s][name] -= cents;
    // FinishMonth has emptied earlierParts_, and needs it again to add the parts a second time.
    earlierParts_ = closedParts_;
}

// The month is noted at the start, because the transfer moves the current one on. The annex and
// the ledger cards are read after it and must ask for the noted month.
Payroll Office::FinishMonth() {
    const CompanyMonth month = CompanyMonth::Current();
    Payroll paid = Shown(24, month);
    // At this point `paid` is just the rest of the month, as the first part has had its own bank
    // file.
    ExpectBankFile(BankRun, paid);
    const QString withParts = earlierParts_.isEmpty() ? QString() : u"ayici"_s;
    // The assignment on the right is done first: the parts move to closedParts_, earlierParts_
    // becomes empty, and then they are added to `paid`. Without parts, closedParts_ is emptied as
    // well, so nothing of an older month stays for OpenAgain. withParts must be chosen before this
    // line.
    paid += closedParts_ = std::exchange(earlierParts_, {});
    if (!withParts.isEmpty()) ExpectBankFile({78, u"ayicitop; tamambn"_s}, paid);
    ExpectSheets(141, 140, withParts, paid);
    ExpectDeclaration(222, {}, paid);
    ExpectBooks(Voucher, paid);

    Do(MonthTransfer);
    EXPECT_EQ(CompanyMonth::Current().Number(), month.Number() + 1);
    User().Do({269, u"cbBasAy=%1; basyil=%2"_s.arg(month.month).arg(month.year)},
              [&](TForm& form) { ExpectAgreement("withholding annex", ReadWithholdingAnnex(form), paid); });
    Payroll cards;
    User().Do({57, {}}, [&](TForm& form) {
        for (const QString& employee : paid.keys()) {
            User().GoOn(form, u"SicilNo=%1; Yil=%2; Ay=%3"_s.arg(employee).arg(month.year).arg(month.month));
            cards[employee] = ReadLedgerCard(form);
        }
    });
    ExpectAgreement("ledger card", cards, paid);
    return paid;
}
