/*
 * Writes the salary file of a bank, either through a built-in layout or through a company's
 * script. Both ways read the payments, ask for a header, a line per payment and a footer, and
 * write the collected text only at the end, so an error on the way leaves no half-written file.
 * The layout way first sorts out payments that the layout can't write, and it can also fill a
 * workbook or work online without a file. The script way lets the script read the queries itself,
 * so these are moved to the right employee before each line.
 */
#include "module/banks/runs/salary_file.h"

#include <QDir>
#include <QElapsedTimer>
#include <QTemporaryDir>

#include "framework/data/sql.h"
#include "framework/data/zel_field.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/folders.h"
#include "module/banks/formats/excel_banka.h"
#include "module/banks/runs/mir_bank_script_manager.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "platform/services/text_file.h"
#include "platform/workbook/workbook_files.h"

namespace {

const QString HiddenName = u"XXXXXXXXXX"_s;

class Lines {
public:
    void Add(const QString& line) {
        // Drops an empty line and a single space, but keeps a line of two or more spaces, since
        // that compares greater than one space. The second test keeps a line that starts with a
        // control character, such as a tab, if text follows.
        if (line > u" "_s || !line.trimmed().isEmpty()) text_ += line + u"\r\n"_s;
    }
    const QString& Text() const { return text_; }

private:
    QString text_;
};

// Rounds the total to cents after each addition, or the errors of thousands of additions would add up.
void AddCents(double& total, double amount) { total = RoundDecimal(total + RoundDecimal(amount, 2), 2); }

void ForEachPayment(const std::vector<BankPayment>& payments, const SalaryFileOrder& order,
                    const std::function<void(const BankPayment&)>& work) {
    constexpr int millisecondsBetweenNumbers = 100;
    QElapsedTimer sinceShown;
    for (const BankPayment& payment : payments) {
        // The timer isn't valid before its first start, so the first employee is shown at once.
        // After that the text changes at most every 100 milliseconds, or showing it would slow
        // down a long list.
        if (order.progress && (!sinceShown.isValid() || sinceShown.hasExpired(millisecondsBetweenNumbers))) {
            order.progress(u"ÇALIŞIYOR !... "_s + payment.company + u' ' + payment.employee);
            sinceShown.start();
        }
        try {
            work(payment);
        } catch (Exception& error) {
            // Adds the employee to the message and rethrows the same exception, so its type is
            // kept.
            error.SetMessage(u"Personel: %1 %2 (işyeri %3)\r\n%4"_s.arg(payment.employee, payment.FullName(),
                                                                        payment.company, error.Message()));
            throw;
        }
    }
}

BankPayments ReadPayments(const SalaryFileOrder& order) {
    order.employees.Open();
    return ReadBankPayments(order.employees, order.info.BankaKodu);
}

// The total is made of the amounts as they were read, not as AmountToWrite changed them for the
// file.
SalaryFile Summary(const QString& path, const BankPayments& payments, const QStringList& remarks = {}) {
    SalaryFile file{.path = path, .count = int(payments.paid.size()), .leftOut = payments.leftOut, .remarks = remarks};
    for (const BankPayment& payment : payments.paid) AddCents(file.total, payment.amount);
    return file;
}

// Writes no file, since an empty one would replace the previous file.
SalaryFile SummaryWithoutFile(const BankPayments& payments) {
    return Summary({}, payments,
                   {u"Dosya yazılmadı: seçiminizde bu bankadan ödenebilecek personel yok. Bankayı ve kısıtları "
                    "kontrol ediniz."_s});
}

// If the layout writes into a folder but the clerk's input still names a file, the folder of that file is used.
QString PathOf(const TBanka& layout) {
    if (!layout.WritesIntoFolder()) return layout.GetFileName();
    const QFileInfo chosen(layout.Info.DosyaAdi);
    // With a chosen C:\odeme\mart.txt the file goes into C:\odeme. An existing folder counts as a
    // folder even if its name has a dot, and so does a path without a suffix.
    const bool isFile = !chosen.isDir() && !chosen.suffix().isEmpty();
    return QDir(isFile ? chosen.path() : chosen.filePath()).filePath(layout.GetFileName());
}

// Works on its own copy, so the payment in the list keeps its real amount and names.
BankPayment PaymentAsWritten(BankPayment payment, const TBanka& layout, const SalaryFileOrder& order) {
    payment.amount = layout.AmountToWrite(payment.amount);
    if (order.hidesNames) payment.firstName = payment.lastName = HiddenName;
    return payment;
}

// A header may contain the count and total of the details, so it must be known first which payments the layout can
// write.
void KeepWritablePayments(BankPayments& payments, TBanka& layout, const SalaryFileOrder& order) {
    // The list is emptied and filled again with the payments that pass, in the same order.
    ForEachPayment(std::exchange(payments.paid, {}), order, [&](const BankPayment& payment) {
        const BankPayment written = PaymentAsWritten(payment, layout, order);
        try {
            layout.CheckPayee(written);
        } catch (const EPaymentNotWritable& reason) {
            // Only this exception leaves an employee out. Any other error stops the whole file.
            return payments.LeaveOut(payment, reason.Message());
        }
        // Keeps the unchanged payment. WriteSalaryFile calls PaymentAsWritten again, and an amount
        // that was already converted would be converted twice.
        payments.paid.push_back(payment);
        ++layout.Info.AktarilacakKisiSayisi;
        AddCents(layout.Info.AktarilacakTutar, written.amount);
    });
}

// The bank's component reads the text from a file. It gets a temporary one, since the real file must not exist without
// the cipher text at its end.
QString CipherText(const TBanka& layout, const QString& path, const QString& text) {
    // Without a cipher the result is empty, so the caller can append it in every case.
    if (!layout.GetSifreli()) return {};
    // The folder and the draft in it are deleted when the function returns, also after an error.
    const QTemporaryDir folder(GetTempFolder() + u"banka"_s);
    if (!folder.isValid()) throw EStreamError(folder.errorString());
    const QString draft = folder.filePath(QFileInfo(path).fileName());
    WriteTextFile(draft, text);
    return layout.Sifrele(draft);
}

// The data that a script can read: its variables, and the rows of the employee whose line it writes.
class ScriptData {
public:
    explicit ScriptData(const SalaryFileOrder& order) : order_(order) {
        const TInfo& info = order.info;
        Add(u"FIRMCODE"_s, u"Firma Kodu"_s, info.FirmaKodu);
        Add(u"FIRMBRANCHCODE"_s, u"Firma Şub.Kodu"_s, info.FirmaSubeKodu);
        Add(u"FIRMACCOUNTCODE"_s, u"Firma Hes. Kodu"_s, info.FirmaHesapKodu);
        if (IsVersionAtLeast4014()) Add(u"FIRMIBAN"_s, u"Firma IBAN"_s, info.FirmaIBAN);
        Add(u"FIRMPAYMENTTYPE"_s, u"Ödeme Türü"_s, info.OdemeTuru);
        Add(u"DESCRIPTION"_s, u"Açıklama"_s, info.BankaAciklama);
        // The two fields are kept, since Count changes them after every line. The script starts
        // with 0 in both.
        totalField_ = Add(u"TOTAL"_s, u"Toplam"_s, 0.0);
        countField_ = Add(u"TOTALQUANTITY"_s, u"Toplam adet"_s, 0);
        Add(u"FXRATE"_s, u"Kur"_s, info.Kur);
        Add(u"PAYDATE"_s, u"Maaş Ödeme Tar."_s, DateToText(info.OdemeTarihi));
        // These variables hold the name of a column, not its content. For an employee paid to slot
        // 3, FIELDAMOUNT is TUTAR_3, and the script uses that name to read the row.
        AddColumn(u"FIELDBANK"_s, u"Banka saha adı"_s, u"BANKA");
        AddColumn(u"FIELDBRANCH"_s, u"Şube saha adı"_s, u"SUBE");
        AddColumn(u"FIELDACCOUNT"_s, u"Hesap saha adı"_s, u"HESAP");
        if (IsVersionAtLeast4014()) AddColumn(u"FIELDIBAN"_s, u"IBAN saha adı"_s, u"IBAN");
        AddColumn(u"FIELDAMOUNT"_s, u"Tutar saha adı"_s, u"TUTAR");
        // Opens both queries before there is a payment, since the script and its header are
        // executed before the first SelectPayment.
        OpenRowsOf({});
        // Reading the payments has moved through the list, so it is put back to the first row for
        // the script.
        Rewind();
    }

    void SelectPayment(const BankPayment& payment) {
        OpenRowsOf(payment);
        // Needs the new row of sicil, whose key it searches for.
        FindEmployeeInList();
        for (const auto& [field, column] : columns_) field->Set_AsString(SlotColumn(column, payment.slot));
        if (!order_.hidesNames) return;
        // The script takes names directly from these two queries, so PaymentAsWritten couldn't
        // hide them. They are replaced in both.
        for (TXQuery* row : {&order_.employees, &sicil}) {
            row->EnabledInternalEdit();
            row->FieldByName(u"ADI")->SetAsString(HiddenName);
            row->FieldByName(u"SOYADI")->SetAsString(HiddenName);
            row->DisableInternalEdit();
        }
    }

    // Adds the amount in the row, since the script may have replaced the stored amount by the one that it wrote.
    void Count(const BankPayment& payment) {
        AddCents(total_, Amount(Banka, SlotColumn(u"TUTAR", payment.slot)));
        totalField_->Set_AsFloat(total_);
        countField_->Set_AsInteger(++count_);
    }

    TMirBankScriptManager::Variables variables;
    TXQuery sicil{nullptr}, Banka{nullptr};

private:
    TZelNonDBField* Add(const QString& name, const QString& caption, const Variant& value) {
        // The pointer leads to the field itself, not into the vector, so it stays valid when more
        // variables are added.
        return variables.emplace_back(name, std::make_shared<TZelNonDBField>(value, caption)).second.get();
    }
    void AddColumn(const QString& name, const QString& caption, QStringView column) {
        columns_.emplace_back(Add(name, caption, SlotColumn(column, 1)), column);
    }

    void OpenRowsOf(const BankPayment& payment) {
        for (const auto& [query, table] : {std::pair{&sicil, u"SICIL"_s}, {&Banka, u"BANKA"_s}})
            query->RecSQL(TXQuery::SQLWithNoLock(Sql(u"SELECT * FROM %1 WHERE SICILNO=%2 AND ISYERI=%3", Raw(table),
                                                     payment.employee, payment.company)));
    }

    void Rewind() {
        order_.employees.Close();
        order_.employees.Open();
    }

    // Searches from the current row on. If the script has already moved past the employee, it searches again from the
    // first row.
    void FindEmployeeInList() {
        const auto walksTo = [&](const QString& key) {
            for (const TXQuery& row : Rows(order_.employees))
                if (EmployeeKey(row) == key) return true;
            return false;
        };
        if (walksTo(EmployeeKey(sicil))) return;
        Rewind();
        // A second miss has covered the list from its first row, so the employee is no longer in
        // it. The error comes before the file is written.
        if (!walksTo(EmployeeKey(sicil)))
            throw EDatabaseError(
                u"Dosya yarıda kaldı, çünkü ödeme listesi bu sırada değişti. Dosyayı yeniden oluşturunuz."_s);
    }

    const SalaryFileOrder& order_;
    // The views don't own their text, so AddColumn must be given literals.
    std::vector<std::pair<TZelNonDBField*, QStringView>> columns_;
    TZelNonDBField *totalField_, *countField_;
    double total_ = 0;
    int count_ = 0;
};

}  // namespace

SalaryFile WriteSalaryFile(TBanka& layout, const SalaryFileOrder& order) {
    layout.CheckRequiredComponent();
    // The layout needs its parameters before it is asked about any payment.
    layout.PrepareParams(order.info);
    BankPayments payments = ReadPayments(order);
    KeepWritablePayments(payments, layout, order);
    // An online layout goes on even without payments, since there is no older file that could be
    // lost.
    if (payments.paid.empty() && layout.GetBankFileType() != bftOnline) return SummaryWithoutFile(payments);
    layout.CheckCanShareFile(payments.paid);

    auto* const sheet = dynamic_cast<TExcelBanka*>(&layout);
    // The workbook must exist before the layout is asked for its lines. At the end it is saved
    // instead of the collected text.
    if (sheet) sheet->ExcelOlustur();
    Lines lines;
    lines.Add(layout.GetHeaderLine());
    ForEachPayment(payments.paid, order, [&](const BankPayment& payment) {
        const BankPayment written = PaymentAsWritten(payment, layout, order);
        lines.Add(layout.GetDetailLine(written));
        // Counted after the line, so a detail line sees the sums of the earlier payments and the
        // footer sees the full ones. The header has to use the Aktarilacak fields, which are
        // already complete.
        ++layout.Info.TopAdet;
        AddCents(layout.Info.Toplam, written.amount);
    });
    lines.Add(layout.GetFooterLine());

    if (layout.GetBankFileType() == bftOnline) return Summary({}, payments, layout.CutCodeRemarks);
    const QString path = PathOf(layout);
    // Must be looked up before the file is written, when an existing file is still the old one.
    QStringList remarks = layout.CutCodeRemarks;
    // For some banks, the clerk chooses only a folder, so he may not know that the new file replaces an older one.
    if (layout.WritesIntoFolder() && QFileInfo::exists(path))
        remarks.append(
            u"Klasörde aynı adlı bir ödeme dosyası vardı; bu dosya onun yerine yazıldı. Öncekini bankaya "
            "göndermediyseniz içindeki personeli de seçip dosyayı yeniden oluşturunuz."_s);
    if (sheet)
        sheet->SaveExcel();
    else
        WriteTextFile(path, QString(lines.Text() + CipherText(layout, path, lines.Text())));
    return Summary(sheet ? XlsxNameOf(path) : path, payments, remarks);
}

SalaryFile WriteSalaryFileByScript(const QString& scriptPath, const SalaryFileOrder& order) {
    const BankPayments payments = ReadPayments(order);
    if (payments.paid.empty()) return SummaryWithoutFile(payments);
    // Declared before the script manager, so it is destroyed after it. The manager works with the
    // queries and fields in here.
    ScriptData inputs(order);
    TMirBankScriptManager script(scriptPath, inputs.Banka, inputs.sicil, order.employees, inputs.variables);
    Lines lines;
    lines.Add(script.GetHeaderLine());
    ForEachPayment(payments.paid, order, [&](const BankPayment& payment) {
        // The order matters: the rows are set, then the script makes its line from them, then the
        // amount that is in the row afterwards is counted.
        inputs.SelectPayment(payment);
        lines.Add(script.GetDetailLine());
        inputs.Count(payment);
    });
    lines.Add(script.GetFooterLine());
    WriteTextFile(order.info.DosyaAdi, lines.Text());
    return Summary(order.info.DosyaAdi, payments);
}

void CompleteSalaryFileInfo(TInfo& info, const QString& companyCondition, int currency) {
    TXQuery row(nullptr);
    row.RecSQL(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter());
    info.Unvan = Text(row, u"UNVAN");
    info.SimdikiAy = Count(row, u"SIMDIKIAY");
    info.FirmaAdresi = QStringList{Text(row, u"CADDE"), Text(row, u"SOKAK"), Text(row, u"KAPINO"), Text(row, u"ILCE"),
                                   Text(row, u"IL")}
                           .join(u' ');
    info.FirmaIlKodu = Text(row, u"SSK_IL");
    for (const TXQuery& other : Rows(Sql(u"SELECT SSK_IL FROM PERGENEL WHERE %1", Raw(companyCondition))))
        if (Text(other, u"SSK_IL") != info.FirmaIlKodu) info.FirmaIlKodu.clear();

    // Without a currency, or with one that isn't in KUR, the two currency fields are left as they
    // are.
    if (currency > 0 && row.RecSQL(Sql(u"SELECT ISIM, ZELVARSIRA FROM KUR WHERE SIRA=%1", currency))) {
        info.DovAdi = Text(row, u"ISIM").left(3);
        info.ZelvarDovSira = Count(row, u"ZELVARSIRA");
    }
}

// Takes the latest rate up to the day, so a Sunday gets Friday's rate if there is none for the
// weekend. Without any earlier rate the result is empty, not 0.
std::optional<double> SellingRateOn(int currency, TDateTime day) {
    TXQuery rate(nullptr);
    if (!rate.RecSQL(Sql(u"SELECT DOV_SATIS FROM DOVIZ WHERE SIRA=%1 AND TARIH<=%2 ORDER BY TARIH DESC", currency,
                         SqlDate(day))))
        return {};
    // Some currencies, such as the yen, have a rate for 100 units (BIRIM), so the rate is divided by that number.
    const double unit = ReadNumber(Sql(u"SELECT BIRIM FROM KUR WHERE SIRA=%1", currency));
    // A rate of 21.50 for 100 units gives 0.215. A unit of 0 counts as 1, to avoid a division by
    // zero.
    return Amount(rate, u"DOV_SATIS") / (unit == 0 ? 1 : unit);
}
