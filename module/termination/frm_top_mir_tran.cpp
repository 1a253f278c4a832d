/*
 * Transfers the selected employees to another company with an exit date, an entry date and a new
 * number. FormCreate sets up one transfer object, which the later steps share. The report button
 * copies the entries into it, reads the selection into a list, asks the clerk and starts
 * TransferEach, which sets the old and new keys for each employee. Selected uses the target
 * company from that object, so it has to be set first. The transferred employees end up in a log
 * file.
 */
#include "module/termination/frm_top_mir_tran.h"

#include <QDir>
#include <QScopeGuard>

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/engine/days/leave_days.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/services/text_file.h"

#include "module/termination/frm_top_mir_tran.form.inc"

namespace {

const ProgramForm<TfrmTopMirTran> registration;

constexpr int MaxNumberLength = 15, DoneText = 1821;
const QString WrongStartText = u"Yeni Sicil Baş.No Doğru Değildir!..."_s;
const QString NumberTooLongText = u"Yeni sicil uzunluğu 15 ten fazla olamaz!..."_s;

// Takes one line for each transferred employee. If the file can't be written the transfers still
// stand, so the message gives their number along with the error and doesn't report a failed run.
void WriteTransferLog(const QStringList& lines) {
    const QString path = QDir(GetTempFolder()).filePath(u"TOPMIRTRANSFERI.LOG"_s);
    try {
        WriteTextFile(path, QString(lines.join(u"\r\n") + u"\r\n"_s));
    } catch (const Exception& error) {
        ShowMessageBox(u"%1 personel transfer edildi, ancak transfer edilenlerin listesi dosyaya yazılamadı.\r\n"_s.arg(
                           lines.size()) +
                           error.Message(),
                       InformationMessage);
        return;
    }
    ShowMessageBox(u"Aktarılan personelleri %1 dosyasında görebilirsiniz!\r\n"_s.arg(path) + GetIdText(DoneText),
                   InformationMessage);
}

}  // namespace

// A new number is the series followed by the old number, or by a running number that is padded with zeros.
struct TfrmTopMirTran::Numbering {
    QString series;
    std::optional<qint64> next;

    QString NewNumberFor(const QString& old) const {
        // With series AB and next 7, the 7 is padded to thirteen digits, which makes 15
        // characters. Without a running number, AB and the old number 123 give AB123. The padding
        // doesn't cut anything, so a number that outgrows its room makes the result longer than
        // 15, and TransferEach has to check it.
        return series + (next ? QString::number(*next).rightJustified(MaxNumberLength - series.size(), u'0') : old);
    }
};

void TfrmTopMirTran::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->SetVisible(false);
    needsSameMonth = true;
    FTransferObj.emplace(*MirMainForm->xqPerGenel);
    FTransferObj->KullaniciOnayIste = true;
    FTransferObj->AylarFarkliysaIslemiDurdur = false;
    // The callback keeps a pointer to the form. That holds because the transfer object is a member
    // of the form and ends with it.
    FTransferObj->OnStatusChange = [this](const QString& stage) { ShowStatus(*this, stage); };
    // The first dates shown are those that the new transfer object starts with.
    cikistar->SetText(DateToText(FTransferObj->CikisTarihi));
    giristar->SetText(DateToText(FTransferObj->GirisTarihi));
    for (const TXQuery& unit : Rows(u"SELECT * FROM TBLISLETMELER ORDER BY ISLETME_KODU"_s)) {
        IsletmelerList.append(Count(unit, u"ISLETME_KODU"));
        // The caption takes the first two columns by position, so it depends on the column order
        // of TBLISLETMELER.
        cbyeniisletme->Items()->Add(unit.Field(0)->AsString() + u'-' + unit.Field(1)->AsString());
    }
    // A unit that isn't in the list gives index -1, which is raised to 0 and selects the first
    // entry. With no units at all nothing is selected.
    if (!IsletmelerList.isEmpty())
        cbyeniisletme->SetItemIndex(std::max(0, int(IsletmelerList.indexOf(PayrollSession().Isletme_Kodu))));
    // Hides the choice to transfer leave if the human-resources module keeps it.
    Izin->SetVisible(!(HasIKIZINSetting() && IsTblSicizinMissing()));
}

void TfrmTopMirTran::yeniisyeriRehberClick(TObject* Sender) {
    // Without a chosen business unit the lookup offers the companies of all units.
    const int unit = cbyeniisletme->ItemIndex();
    PickInto(*yeniisyeri, {.table = u"TBLSIRKET"_s,
                           .columns = {{u"ISYERI"_s, u"İşyeri"_s, ftString}, {u"UNVAN"_s, u"Ünvan"_s, ftString}},
                           .title = u"Şirket Rehberi"_s,
                           .restriction = unit < 0 ? QString() : Sql(u"isletme_kodu=%1", IsletmelerList[unit])});
    // Called directly so that the company's title follows the number that was just picked.
    yeniisyeriExit(Sender);
}

void TfrmTopMirTran::yeniisyeriExit(TObject*) {
    yeniisyeriunvan->SetText(ReadText(Sql(u"SELECT UNVAN FROM TBLSIRKET WHERE ISYERI=%1", yeniisyeri->Text().trimmed()))
                                 .value_or(QString()));
}

// Proposes the day after the exit as the entry date: an exit on 31 January gives 1 February. This
// replaces an entry date that was typed before.
void TfrmTopMirTran::cikistarExit(TObject*) { giristar->SetText(DateToText(EnteredDate(*cikistar) + 1)); }
void TfrmTopMirTran::giristarExit(TObject*) { EnteredDate(*giristar); }

TfrmTopMirTran::Numbering TfrmTopMirTran::EnteredNumbering() const {
    const QString start = ysicilbasno->Text().trimmed();
    const Numbering numbering{ysicilseri->Text().trimmed(), ParseInt(start)};
    // Without a start number the old numbers are kept behind the series. Their lengths differ, so
    // only TransferEach can check the result.
    if (start.isEmpty()) return numbering;
    // Unreadable text and negative numbers are refused alike. The lines below read the value of
    // `next` and rely on Refuse not returning.
    if (numbering.next.value_or(-1) < 0) Refuse(*ysicilbasno, WrongStartText);
    // Counts the digits without padding, since the zeros only fill the room that is left.
    const qsizetype length = numbering.series.size() + QString::number(*numbering.next).size();
    if (length > MaxNumberLength) Refuse(*ysicilbasno, NumberTooLongText);
    // A full 15 characters gives a message but doesn't stop the run. A series of 13 with start 98
    // still allows 98 and 99; 100 would need 16, and TransferEach stops there.
    if (length == MaxNumberLength) ShowMessageBox(WrongStartText, InformationMessage);
    return numbering;
}

// Reads the selected employees before the first is transferred, since his new card could match the selection again.
std::vector<EmployeeMonth> TfrmTopMirTran::Selected() const {
    const CompanyMonth month = CompanyMonth::Current();
    TXQuery rows(nullptr);
    // The company condition stands in brackets so that an OR inside it can't get round the other
    // conditions. Employees who are already in the target company are left out.
    rows.SQL()->SetText(
        Sql(u"SELECT * FROM SICILAYOTR WHERE (%1) AND ISYERI <> %2 AND YIL = %3 AND AY = %4 AND AYICI = 0",
            Raw(IsyeriKisit()), FTransferObj->YeniIsyeri, month.year, month.month));
    SetWhereClause_NoSheet(rows);
    // The order matters beyond display, since running numbers are given out in the order of this
    // list.
    SetOrderByClause_NoSheet(rows);
    std::vector<EmployeeMonth> employees;
    for (rows.Open(); !rows.Eof(); rows.Next()) employees.push_back(EmployeeMonth::OfRow(rows));
    return employees;
}

void TfrmTopMirTran::RaporBtn1Click(TObject* Sender) {
    TBordroTransferObj& transfer = *FTransferObj;
    transfer.YeniIsyeri = yeniisyeri->Text().trimmed();
    if (transfer.YeniIsyeri.isEmpty()) Refuse(*yeniisyeri, u"Yeni İşyeri boş geçilemez !..."_s);
    transfer.CikisTarihi = EnteredDate(*cikistar);
    transfer.GirisTarihi = EnteredDate(*giristar);
    transfer.AyrilisKodu = ayriliskodu->Text();
    transfer.AyrilisNedeni = ayrilisnedeni->Text();
    transfer.CalismaBknCikisNedenKod = NECalNeden->Text();
    transfer.HakEdilenIzinAktar = Izin->Checked();
    transfer.IlkIsyeriOlarakBelirle = cbilkbilgi->Checked();
    // The numbering is checked before the selection is read, so a wrong start number ends the
    // click before any employee is touched.
    const Numbering numbering = EnteredNumbering();
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);

    const std::vector<EmployeeMonth> employees = Selected();
    if (employees.empty()) {
        ShowMessageBox(
            u"Kimse transfer edilmedi: %1 puantajında seçiminize uyan personel yok. Personelin işyerinde "
            "başka bir ay açık olabilir. Öyleyse 49 numaralı programda o işyeri ile bulunduğunuz işyerini "
            "aynı aya getiriniz."_s.arg(CompanyMonth::Current().Caption()),
            InformationMessage);
        return;
    }
    // Without a filter all employees are selected, so the question says how many there are.
    const QString question = u"%1 personel şu işyerine transfer edilecek: %2. Devam edilsin mi?"_s;
    if (!Agrees(question.arg(employees.size()).arg(transfer.YeniIsyeri))) return;
    // Clears the status text on each way out from here, even if an exception leaves the method.
    const auto cleared = qScopeGuard([this] { ShowStatus(*this, {}); });
    if (const QStringList log = TransferEach(employees, numbering); !log.isEmpty()) WriteTransferLog(log);
}

// Works on its own copy of the numbering, so the count goes up only within this run. The lines
// gathered before a failure are still returned, and the caller can log them.
QStringList TfrmTopMirTran::TransferEach(const std::vector<EmployeeMonth>& employees, Numbering numbering) {
    TBordroTransferObj& transfer = *FTransferObj;
    QStringList TransferEdilenler;
    for (const EmployeeMonth& old : employees) {
        ShowStatus(*this, u"ÇALIŞIYOR...%1 %2"_s.arg(old.company, old.employee));
        transfer.EskiIsyeri = old.company;
        transfer.EskiSicil = old.employee;
        transfer.YeniSicil = numbering.NewNumberFor(old.employee);
        // Checked before the transfer starts, so this employee and those after him stay as they
        // are.
        if (transfer.YeniSicil.size() > MaxNumberLength) {
            ShowMessageBox(NumberTooLongText + u"\r\nYeni Sicil No: "_s + transfer.YeniSicil, InformationMessage);
            break;
        }
        // A false result only skips this employee, while an exception ends the run.
        try {
            // `true` gives the transfer a transaction of its own. After a rollback it sets the database back to our
            // company.
            if (!transfer.Transfer(true)) continue;
        } catch (const Exception& error) {
            ShowMessageBox(old.employee + u" kodlu sicil transfer edilemedi. \r\n"_s + error.Message(),
                           InformationMessage);
            break;
        }
        TransferEdilenler.append(u"Eski İş Yeri : %1 Eski Sicil No : %2 Yeni İş Yeri : %3 Yeni Sicil No : %4"_s.arg(
            old.company, old.employee, transfer.YeniIsyeri, transfer.YeniSicil));
        // Only a completed transfer uses up a number. If the first employee gets 100 and the
        // second is skipped, the third gets 101.
        if (numbering.next) ++*numbering.next;
    }
    return TransferEdilenler;
}

#include "moc_frm_top_mir_tran.cpp"
