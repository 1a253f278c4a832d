#include "module/tax/declaration/muhta_bey_rap_sorgu_form.h"

#include <QDir>
#include <QFileInfo>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/sgk_online/declarations.h"
#include "module/shell/entered_dates.h"
#include "module/shell/refusal.h"
#include "module/tax/declaration/workplace_information.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"

#include "module/tax/declaration/muhta_bey_rap_sorgu_form.form.inc"

namespace {
const ProgramForm<TMuhtaBeyRapSorguForm> registration;
}

void TMuhtaBeyRapSorguForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguForm::FormCreate(Sender);
    OnSorguPCont->SetActivePage(genel_kisit);
    ShowMonth(CompanyMonth::Current().Shifted(-1), *edtay, *edtyil);
}

void TMuhtaBeyRapSorguForm::btnBrowseBtnClick(TObject*) {
    TSaveDialog saved;
    saved.Filter = u"Text (Tab Delimited)|*.txt|Excel|*.xls;*.xlsx"_s;
    saved.SetOptions(TOpenDialog::ofOverwritePrompt);
    if (!saved.Execute()) return;
    isText_ = saved.FilterIndex == 1;
    QString name = saved.FileName;
    if (QFileInfo(name).suffix().isEmpty()) name += isText_ ? u".txt"_s : u".xlsx"_s;
    edtDosyaAdi->SetText(name);
}

void TMuhtaBeyRapSorguForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    for (TZelEdit* edit : {edtDosyaAdi, edtyil, edtay})
        if (edit->Text().trimmed().isEmpty()) RefuseQuietly(*edit, PayrollText(EmptyFieldText));
    const YearMonth month{edtyil->AsInteger(), edtay->AsInteger()};
    if (month.year < 1900 || month.year > 2079) Refuse(*edtyil, u"Geçerli bir yıl giriniz."_s);
    if (month.month < 1 || month.month > 12) Refuse(*edtay, u"Geçerli bir ay giriniz."_s);
    const QString name = edtDosyaAdi->Text().trimmed();
    const QString written = ExportWorkplaceInformation(month, QDir::home().filePath(name), isText_);
    ShowMessageBox(DeclarationDoneText({written}), InformationMessage);
}

#include "moc_muhta_bey_rap_sorgu_form.cpp"
