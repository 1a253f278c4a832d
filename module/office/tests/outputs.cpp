/*
 * Turns what a payroll program shows, prints, exports or books into maps from figure names to
 * whole cents, so that outputs of very different form can be compared exactly. Text with a decimal
 * comma passes through ParseCents and plain numbers through InCents; both round in the same way.
 * The readers file their figures under an employee number or, for totals, under Everybody.
 * ExpectAgreement then takes the figures that an output has and looks up the same names in what
 * was paid. The names are the sole link between a reader and the payroll, so they must be spelled
 * alike everywhere.
 */
#include "module/office/tests/outputs.h"

#include <gtest/gtest.h>

#include <QRegularExpression>

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/amounts.h"
#include "module/entry/puantaj_pages_form.h"
#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/yatay_bordro.h"
#include "platform/controls/standard.h"
#include "platform/data/driver.h"
#include "platform/services/text_file.h"
#include "platform/services/xml.h"
#include "tests/support/report_user.h"

namespace {

// Rounds to two decimals first, then to a whole number, because a product such as 0.29 * 100 is
// slightly below 29 in binary and a plain cast would give 28. Days pass through here as well, so
// 30 days become 3000.
Cents InCents(double amount) { return std::llround(RoundDecimal(amount, 2) * 100); }
Cents ParseCents(QString text) { return InCents(text.remove(u'.').replace(u',', u'.').toDouble()); }

using FieldNames = std::initializer_list<std::pair<const char*, const char*>>;

// Each pair names the figure first and the window's component second. The cast to a reference
// throws std::bad_cast if the component isn't an edit, so a control of another kind can't pass as
// 0.
Figures Shown(TForm& form, FieldNames fields) {
    Figures figures;
    for (const auto& [figure, name] : fields)
        figures[QLatin1StringView(figure)] =
            ParseCents(dynamic_cast<TCustomEdit&>(*form.FindComponent(QString::fromLatin1(name))).Text());
    return figures;
}

// The inverse of IdentityNumberOf: the four digits behind the leading five are the employee
// number, and toInt drops their padding, so "0012" becomes "12".
QString EmployeeOfIdentity(const QString& identity) { return QString::number(identity.mid(5, 4).toInt()); }

}  // namespace

// Builds a number whose two check digits are valid. It needs an employee number of at most four
// digits, since a longer one would shift the digits that EmployeeOfIdentity cuts out. For employee
// 12 the first nine digits are 100000012.
QString IdentityNumberOf(const QString& employee) {
    QString digits = u"10000"_s + employee.rightJustified(4, u'0');
    int sums[2] = {};
    // sums[0] takes the first, third, fifth, seventh and ninth digit, sums[1] the four between
    // them. For employee 12 they are 3 and 1.
    for (int i = 0; i < 9; ++i) sums[i % 2] += digits[i].digitValue();
    // The rule subtracts the second sum; a factor of 9 does the same modulo 10 and keeps the value
    // from becoming negative. For employee 12 this is (21 + 9) % 10 = 0, and the last digit is (3
    // + 1 + 0) % 10 = 4.
    const int tenth = (7 * sums[0] + 9 * sums[1]) % 10;
    return digits + QString::number(tenth) + QString::number((sums[0] + sums[1] + tenth) % 10);
}

// Employee 12 gets account 7000012. The padding to five digits matches the five that ReadBankFile
// turns back into an employee number.
QString AccountOf(const QString& employee) { return u"70"_s + employee.rightJustified(5, u'0'); }

// A name that the sum doesn't have yet starts at 0, so the result has the names of both sides.
Figures& operator+=(Figures& sum, const Figures& more) {
    for (const auto& [name, cents] : more.asKeyValueRange()) sum[name] += cents;
    return sum;
}

Payroll& operator+=(Payroll& sum, const Payroll& more) {
    for (const auto& [employee, figures] : more.asKeyValueRange()) sum[employee] += figures;
    return sum;
}

// The payroll must not contain Everybody yet, or its total would be counted as one more employee.
// The total is inserted after the loop for the same reason.
Payroll WithTotal(Payroll payroll) {
    Figures total;
    for (const Figures& figures : std::as_const(payroll)) total += figures;
    payroll[Everybody] = total;
    return payroll;
}

// Here paid holds employees without a total, since WithTotal adds it. Differences are collected
// and reported together, so one failure shows all that disagrees.
void ExpectAgreement(const char* name, const Payroll& output, const Payroll& paid) {
    // An empty output must end the function here, because output.first() below needs at least one
    // entry.
    ASSERT_FALSE(output.isEmpty()) << name;
    const Payroll expected = WithTotal(paid);
    QStringList employees = output.keys(), differences;
    // An output with nothing but a total is compared by that total alone. Otherwise the paid
    // employees are added, so that one whom the output lacks is noticed.
    if (employees != QStringList{Everybody}) employees += paid.keys();
    employees.removeDuplicates();
    for (const QString& employee : employees) {
        const Figures said = output.value(employee);
        if (!expected.contains(employee)) differences += u"%1 isn't paid"_s.arg(employee);
        // An employee whom the output lacks is compared with the figure names of its first entry,
        // each read as 0. A figure that was not paid is expected to be 0, which is how
        // "unexplained" of a payslip and "imbalance" of the books are checked.
        for (const QString& figure : (said.isEmpty() ? output.first() : said).keys())
            if (const Cents cents = expected.value(employee).value(figure); said.value(figure) != cents)
                differences += u"%1 of %2 is %3, paid %4"_s.arg(figure, employee).arg(said.value(figure)).arg(cents);
    }
    EXPECT_TRUE(differences.isEmpty()) << name << ": " << differences.join(u"; ").toStdString();
}

Figures ReadEntryWindow(TForm& form) {
    Figures figures = Shown(form, {{"gross", "toplam_kazanc"},
                                   {"premium", "ssk_kesinti"},
                                   {"tax base", "NET_GV_MAT"},
                                   {"tax", "gv_kesinti"},
                                   {"exempt tax", "asgGVTerkin"},
                                   {"stamp", "dv_kesinti"},
                                   {"earned", "istihkak_kesinti"},
                                   {"deductions", "Ozel_kesinti"},
                                   {"net", "odenecek"},
                                   {"remitted", "SSKTerkin"},
                                   {"remitted tax", "NETopTerkin"},
                                   {"remitted stamp", "NEArge_DV_Terkin"},
                                   {"year's tax base", "kum_gv_mat"}});
    // Read from the calculation, since the window splits these figures into work and leave, and adds what was declared
    // for the month before.
    const puantaj_record& pj = dynamic_cast<TPuantajPagesForm&>(form).Pj();
    // Days worked and days of leave are added: 22 and 8 give 3000 hundredths.
    figures[u"days"_s] = InCents(pj.ssk_norm_gun + pj.ssk_izin_gun);
    figures[u"premium base"_s] = InCents(pj.ssk_isci_mat_hes);
    figures[u"declared base"_s] = InCents(pj.ssk_isvr_mat_hes);
    figures[u"employer"_s] = InCents(pj.ssk_isvr);
    // Both shares are rounded before they are added. Shares of 10.004 each give 2000 cents this
    // way, but 2001 if their sum were rounded.
    figures[u"unemployment"_s] = InCents(pj.isz_isci) + InCents(pj.isz_isvr);
    // The premium and the taxes of a pensioner are subtracted before they are rounded, so a difference may remain.
    figures[u"rounding"_s] =
        figures[u"gross"_s] - figures[u"premium"_s] - figures[u"tax"_s] - figures[u"stamp"_s] - figures[u"earned"_s];
    // The figures from here on are derived, so that outputs which show only sums or amounts after
    // incentives can be compared too. With a premium of 1500, an employer's share of 2000 and 500
    // remitted, all premiums are 3500 and 3000 are due. This line must come before the next, which
    // uses its result.
    figures[u"all premiums"_s] = figures[u"premium"_s] + figures[u"employer"_s];
    figures[u"premiums due"_s] = figures[u"all premiums"_s] - figures[u"remitted"_s];
    figures[u"tax due"_s] = figures[u"tax"_s] - figures[u"remitted tax"_s];
    figures[u"stamp due"_s] = figures[u"stamp"_s] - figures[u"remitted stamp"_s];
    figures[u"all remitted"_s] = figures[u"remitted"_s] + figures[u"remitted tax"_s] + figures[u"remitted stamp"_s];
    return figures;
}

Payroll ReadPayslips(TForm& form) {
    auto& payslips = dynamic_cast<TBordroZarfi&>(form);
    // The format and the flag have to be set before the click, since the click produces the HTML
    // that is read below.
    payslips.basimtip->SetItemIndex(int(PayslipFormat::Design));
    payslips.ZOXExists = true;
    ClickOn(*payslips.RaporBtn1);
    Payroll payroll;
    // Each payslip is an HTML document of its own, so the closing tag separates them.
    for (QString page : payslips.ZikOpenXOutput.split(u"</html>"_s, Qt::SkipEmptyParts)) {
        // A run of tags becomes a single bar, so that "<td>Net</td><td>5,00</td>" reads
        // "|Net|5,00|" and labels can be found without regard to the layout.
        page.replace(QRegularExpression(u"(<[^>]*>)+"_s), u"|"_s);
        // Gives the number that follows a label up to the next bar, or empty text, and so 0, if
        // there is none. The label is itself part of the pattern and may contain one. A minus sign
        // is skipped and not captured.
        const auto behind = [&page](const QString& label) {
            return QRegularExpression(label + uR"([|: ]+-?([\d.,]+)\|)"_s).match(page).captured(1);
        };
        // The sign that the lambda above drops is looked up here for the net amount, which is
        // negated further down.
        const bool owes = page.contains(QRegularExpression(u"Net Ödenecek[|: ]+-"_s));
        const QString number = behind(u"Sicil No"_s);
        // A page without an employee number is taken as the total.
        Figures& figures = payroll[number.isEmpty() ? Everybody : number];
        // The bar before some labels keeps "Gelir Vergisi Matrahı" from being found inside
        // "Kümülatif Gelir Vergisi Matrahı". Since a number must follow directly, "Gelir Vergisi"
        // doesn't match the longer labels that begin with it.
        for (const auto& [figure, label] : FieldNames{{"gross", "Toplam Kazanç"},
                                                      {"days", "SGK Günü"},
                                                      {"premium base", "SGK Matrahı"},
                                                      {"tax base", "\\|Gelir Vergisi Matrahı"},
                                                      {"year's tax base", "Kümülatif Gelir Vergisi Matrahı"},
                                                      {"tax", "\\|Gelir Vergisi"},
                                                      {"exempt tax", "Gelir Vergisi İstisnası"},
                                                      {"stamp", "\\|Damga Vergisi"},
                                                      {"deductions", "Özel Kesintiler"},
                                                      {"remitted", "SGK Primi Teşvikleri"},
                                                      {"net", "Net Ödenecek"}})
            figures[QLatin1StringView(figure)] = ParseCents(behind(QString::fromUtf8(label)));
        if (owes) figures[u"net"_s] *= -1;
        // The premium rows have the same labels for the employee and the employer, so their
        // position before or behind this heading tells them apart.
        const qsizetype employers = page.indexOf(u"İşveren Payı");
        const auto premiums = [](const QString& part) {
            // The bar behind the amount is left unmatched, because the next row needs it as its
            // own first bar.
            static const QRegularExpression row(
                uR"(\|(?:SGK|Sosyal Güvenlik Destek|İşsizlik Sigortası) Primi\|([\d.,]+))"_s);
            Cents sum = 0;
            for (const QRegularExpressionMatch& match : row.globalMatch(part)) sum += ParseCents(match.captured(1));
            return sum;
        };
        // Without the heading, employers is -1 and left() returns the whole page, so all rows
        // count for the employee and the employer gets 0.
        figures[u"premium"_s] = premiums(page.left(employers));
        figures[u"employer"_s] = employers < 0 ? 0 : premiums(page.mid(employers));
        // The amount by which the payslip's rows don't add up. One cent is allowed, since a pensioner's premium isn't
        // rounded.
        const Cents leftOver = ParseCents(behind(u"Diğer (?:Eklenenler|Düşülenler)"_s));
        figures[u"unexplained"_s] = leftOver > 1 ? leftOver : 0;
    }
    return payroll;
}

Payroll ReadRegister(TForm& form) {
    // In the order in which the list shows its columns.
    const std::pair<const char*, TYatayBrdAlanTip> columns[] = {{"gross", tTopBrut},
                                                                {"premium base", tSSKMat},
                                                                {"premium", tToplamIsciPrimi},
                                                                {"tax base", tGVMat},
                                                                {"tax", tGVTutar},
                                                                {"year's tax base", tKumGVMat},
                                                                {"stamp", tDVTutar},
                                                                {"deductions", tOzelKes},
                                                                {"net", tNetOde},
                                                                {"days", tSSKGun},
                                                                {"employer", tToplamIsverenPrimi}};
    auto& selection = dynamic_cast<TYatay_bordro&>(form);
    selection.BitBtn2->Click();
    // The employee number fills the first cell of a row, and the chosen columns follow it.
    selection.cblbAlanlar->SetChecked(tSicNo, true);
    for (const auto& column : columns) selection.cblbAlanlar->SetChecked(column.second, true);
    Payroll payroll;
    for (const QString& row : RowsOf(RunReport(selection))) {
        const QStringList cells = row.split(u'|');
        // These three totals stand in rows of their own, with the label in the first cell and the
        // amount in the second.
        for (const auto& [figure, label] : FieldNames{{"declared base", "SGK İŞVR.MAT."},
                                                      {"unemployment", "TOP.İŞSİZLİK PRİM"},
                                                      {"all premiums", "GENEL PRİM TOPLAMI"}})
            if (cells[0] == QString::fromUtf8(label))
                payroll[Everybody][QLatin1StringView(figure)] = ParseCents(cells[1]);
        // Headings and labels give 0 as a number and are skipped, which leaves the rows of
        // employees and the total.
        if (cells[0] != u"Toplam" && cells[0].toInt() == 0) continue;
        Figures& figures = payroll[cells[0] == u"Toplam" ? Everybody : cells[0]];
        // The counter is raised before it is used, so the first column is read from cell 1, behind
        // the employee number. A missing cell reads as 0.
        for (int i = 0; const auto& column : columns)
            figures[QLatin1StringView(column.first)] = ParseCents(cells.value(++i));
    }
    return payroll;
}

// Lines have fixed positions and begin with their type: 2 for a payment, 3 for the total. The
// amounts have a decimal point, which ParseCents would remove, so they are converted directly.
// Several payments to an employee add up, and the caller names the figure that they stand for.
Payroll ReadBankFile(const QString& path, const QString& figure) {
    Payroll payroll;
    for (const QString& line : ReadTextFile(path).split(u"\r\n"_s, Qt::SkipEmptyParts)) {
        if (line[0] == u'2')
            payroll[QString::number(line.mid(8, 5).toInt())][figure] += InCents(line.mid(14, 15).toDouble());
        if (line[0] == u'3') payroll[Everybody][figure] = InCents(line.right(15).toDouble());
    }
    return payroll;
}

// An employee may have several rows, so they are added. The attributes have a decimal point,
// unlike the text form of the declaration.
Payroll ReadDeclarationXml(const QString& path) {
    Payroll payroll;
    const XmlDocument document = XmlDocument::Load(path);
    for (const XmlElement& row : document.Root().Descendants(u"SIGORTALI"))
        payroll[EmployeeOfIdentity(row.Attribute(u"TCKNO"))] +=
            Figures{{u"declared base"_s, InCents(row.Attribute(u"PEK").toDouble())},
                    {u"days"_s, InCents(row.Attribute(u"GUN").toDouble())}};
    return payroll;
}

// Needs at least 36 cells separated by tabs in each line, as column 35 is read unconditionally.
// The declared base is the sum of two columns, and several lines of an employee are added.
Payroll ReadDeclarationText(const QString& path) {
    Payroll payroll;
    for (const QString& line : ReadTextFile(path).split(u"\r\n"_s, Qt::SkipEmptyParts)) {
        const QStringList cells = line.split(u'\t');
        const auto at = [&cells](int column) { return ParseCents(cells[column]); };
        payroll[EmployeeOfIdentity(cells[9])] += Figures{{u"days"_s, at(12)},     {u"declared base"_s, at(14) + at(15)},
                                                         {u"tax base"_s, at(29)}, {u"exempt tax"_s, at(32)},
                                                         {u"tax"_s, at(33)},      {u"stamp"_s, at(35)}};
    }
    return payroll;
}

// Adds up the matching rows under Everybody, so ExpectAgreement compares just the total.
Payroll ReadWithholdingAnnex(TForm& form) {
    Payroll payroll;
    for (const QString& row : RowsOf(RunReport(dynamic_cast<TOnSorguForm&>(form))).filter(u"1. Ay "_s)) {
        const auto at = [&row](int column) { return ParseCents(row.section(u'|', column, column)); };
        payroll[Everybody] +=
            Figures{{u"tax base"_s, at(4)}, {u"exempt tax"_s, at(5)}, {u"tax"_s, at(6)}, {u"stamp"_s, at(8)}};
    }
    return payroll;
}

Figures ReadLedgerCard(TForm& form) {
    // The card's field "net" is read as "earned", the figure before an employee's own deductions,
    // and not as "net".
    return Shown(form, {{"gross", "brut"},
                        {"premium", "sskisci"},
                        {"employer", "sskisvr"},
                        {"tax base", "aygvmat"},
                        {"year's tax base", "kumgvmat"},
                        {"tax", "gv"},
                        {"stamp", "dv"},
                        {"earned", "net"}});
}

Figures ReadSeverance(TForm& form) {
    return Shown(form, {{"days", "CalG"},
                        {"gross", "Kbrut"},
                        {"net", "KNet"},
                        {"notice gross", "IBrut"},
                        {"notice tax", "IGv"},
                        {"notice stamp", "IDamga"},
                        {"notice net", "INet"}});
}

Payroll ReadBooks(SqlDriver& books) {
    // Lines with BA '1' count as negative and the others as positive, so the result is what an
    // account has in credit. Debits of 100 and credits of 30 give -70. ISNULL turns an account
    // without lines into 0.
    const auto credit = [&books](const char* accounts) {
        const auto sum = books.Execute(
            u"SELECT ISNULL(SUM(CASE BA WHEN '1' THEN -TUTAR ELSE TUTAR END), 0) FROM TBLMUHFIS WHERE HES_KOD LIKE '%1'"_s
                .arg(QLatin1StringView(accounts)));
        sum->Next();
        return InCents(sum->Value(0).ToDouble());
    };
    // Expenses are debited, hence the minus signs. A trailing % takes in the accounts that begin
    // with the number. The last pattern matches every account, and its sum must be 0 if debits and
    // credits balance.
    return {{Everybody,
             {{u"gross"_s, -credit("770-01-001") - credit("770-01-002")},
              {u"employer"_s, -credit("770-01-005")},
              {u"all remitted"_s, credit("602%")},
              {u"premiums due"_s, credit("361%")},
              {u"unemployment"_s, credit("361-01-003")},
              {u"tax due"_s, credit("360-01-001")},
              {u"stamp due"_s, credit("360-01-002")},
              {u"deductions"_s, credit("369%") + credit("196%") + credit("135%")},
              {u"net"_s, credit("335%")},
              {u"rounding"_s, credit("679%")},
              {u"imbalance"_s, credit("%")}}}};
}
