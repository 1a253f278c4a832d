/*
 * Maintains the records that assign a report folder to a user and a company. The window works on
 * the current record of RapSvDir_Q: the buttons insert, post, cancel or delete it, and the three
 * pickers write into it through SetFieldText. RapSvDir_QBeforePost checks the user, the company
 * and the folder, in that order, and complains about the first that doesn't exist.
 */
#include "framework/reports/rap_save_form.h"

#include <QFileInfo>

#include "framework/controls/dbn_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "framework/forms/grid_box_params.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/users.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"

#include "framework/reports/rap_save_form.form.inc"

// New records and the check of the company both use this name, so they agree on either kind of
// database.
QString SaveFolderCompany() { return IsSqlServer() ? Session().DataBaseName() : Session().DB_UserName(); }

void TRapSaveForm::FormCreate(TObject*) { RapSvDir_Q->Open(); }
void TRapSaveForm::FormActivate(TObject*) { Session().SetZelvar_Program(Program); }

void TRapSaveForm::OkBtnClick(TObject*) {
    // If the post raises a warning, the next line is skipped and the focus stays on the control
    // that was refused.
    if (RapSvDir_Q->State() != TDataSetState::Browse) RapSvDir_Q->Post();
    KulNo->SetFocus();
}

void TRapSaveForm::IptBtnClick(TObject*) {
    RapSvDir_Q->Cancel();
    KulNo->SetFocus();
}

void TRapSaveForm::EkleBtnClick(TObject*) {
    RapSvDir_Q->Insert();
    SetFieldText(u"KULL_NO", QString::number(Session().Zelvar_User()));
    SetFieldText(u"SIRKET", SaveFolderCompany());
    KulNo->SetFocus();
}

void TRapSaveForm::SilBtnClick(TObject*) {
    // A record still being inserted isn't in the table yet; IptBtnClick discards it.
    if (RapSvDir_Q->State() != TDataSetState::Insert && !RapSvDir_Q->IsEmpty()) RapSvDir_Q->Delete();
    KulNo->SetFocus();
}

// An empty value leaves the field as it is, so a picker that yields nothing can't erase it. A
// record that is only being browsed must be switched to editing before the write; one being
// inserted or edited is ready.
void TRapSaveForm::SetFieldText(QStringView field, const QString& value) {
    if (value.isEmpty()) return;
    if (RapSvDir_Q->State() == TDataSetState::Browse) RapSvDir_Q->Edit();
    RapSvDir_Q->FieldByName(field)->SetAsString(value);
}

void TRapSaveForm::KullRehClick(TObject*) {
    constexpr int titleText = -591, nameText = -580, numberText = -568;
    TZelGridBoxParams box(this);
    box.Caption = GetTextById(titleText);
    box.AddGridBoxColumn({.Caption = GetTextById(numberText), .FieldName = u"KULLANICI_NO"_s});
    box.AddGridBoxColumn({.Caption = GetTextById(nameText), .FieldName = u"KULLANICI_ISIM"_s});
    box.ReturnField = u"KULLANICI_NO"_s;
    const TKullanPEngine users(true, true, true, true);
    for (const auto& user : users.List())
        box.ListSource.push_back({QString::number(user->KULLANICI_NO), user->KULLANICI_ISIM});
    if (ShowGridBox(box)) SetFieldText(u"KULL_NO", box.ResultValues().value(0));
}

void TRapSaveForm::SirketRehBtnClick(TObject*) {
    // Cleared first, so that a cancelled lookup doesn't write the result of an earlier one.
    ThreadLastValue.clear();
    ShowLookup(
        {.table = u"SIRKETLER30"_s, .columns = {{u"SIRKET"_s, u"Sirket"_s, ftString}}, .title = u"Sirket Rehberi"_s});
    SetFieldText(u"SIRKET", ThreadLastValue);
}

void TRapSaveForm::DizinRehClick(TObject*) {
    TFolderDialog dialog;
    dialog.Folder = Dizin->Text();
    if (dialog.Execute()) SetFieldText(u"DIZIN", dialog.Folder);
}

// Also leaves KulIsim_Q on the user found, from which RapSvDir_DSDataChange reads the name. The
// test for an open query must come first, since the number is read from its record.
bool TRapSaveForm::FindUser() {
    return RapSvDir_Q->Active() &&
           KulIsim_Q->RecParam({QString::number(RapSvDir_Q->FieldByName(u"KULL_NO")->AsInteger())});
}

void TRapSaveForm::RapSvDir_DSDataChange(TObject*, TField*) {
    KulIsim->SetCaption(FindUser() ? PlainUserName(KulIsim_Q->Field(0)->AsString()) : QString());
}

void TRapSaveForm::RapSvDir_QBeforePost(TObject*) {
    // Moves the focus before raising, because nothing after RaiseWarning would run.
    const auto refuse = [](TWinControl& control, const QString& why) {
        control.SetFocus();
        RaiseWarning(why);
    };
    const QString company = RapSvDir_Q->FieldByName(u"SIRKET")->AsString();
    if (!FindUser()) refuse(*KulNo, u"Bu numarada bir kullanıcı yok."_s);
    // The session's own company is accepted without a search.
    if (company != SaveFolderCompany() && !SirQ->RecParam({company})) refuse(*Sirket, u"Bu adda bir şirket yok."_s);
    // An empty path or the path of a file is refused too.
    if (!QFileInfo(RapSvDir_Q->FieldByName(u"DIZIN")->AsString()).isDir()) refuse(*Dizin, u"Böyle bir klasör yok."_s);
}

#include "moc_rap_save_form.cpp"
