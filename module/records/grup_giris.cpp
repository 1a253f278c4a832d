/*
 * Edits code tables with the columns GRUP_KOD and GRUP_ISIM for several programs, and the program
 * number decides what is offered. Programs 3 to 8 can share a code among all business units
 * through ISLETME_KODU. Programs 219 and 220 can load their codes from an XML file. FormCreate
 * sets up these extras before ShowGrup_Form shows the table.
 */
#include "module/records/grup_giris.h"

#include "framework/data/unsaved_input.h"
#include "framework/foundation/folders.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/records/code_lists.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"
#include "platform/services/folders.h"
#include "platform/services/whole_file.h"

#include "module/records/grup_giris.form.inc"

namespace {

const ProgramForm<TGrupGiris> registration;

enum Program { MissingDayReasons = 219, ExitReasons = 220 };
// Stored in ISLETME_KODU in place of a business unit's number.
constexpr int AllBusinessUnits = -1;

bool IsShared(const TDataSet& code) { return Count(code, u"ISLETME_KODU") == AllBusinessUnits; }

}  // namespace

TGrupGiris* TGrupGiris::Open(const ProgramStart& start) {
    // The start data has the name's title first and the code's second.
    return Grup_kod_giris(start.owner, start.table, start.caption, start.program, start.columnTitles.value(1),
                          start.columnTitles.value(0));
}

TGrupGiris* TGrupGiris::Grup_kod_giris(TComponent* AOwner, const QString& table, const QString& caption, int program,
                                       const QString& codeCaption, const QString& nameCaption) {
    return Create<TGrupGiris>(AOwner, program, {table, caption, codeCaption, nameCaption});
}

void TGrupGiris::FormCreate(TObject*) {
    const int program = ZelPrgNo();
    if (program >= 4 && program <= 8) {
        Kod_L->SetCaption(GetIdText(152));
        Isim_L->SetCaption(GetIdText(173));
    }
    // Has to come before ShowGrup_Form, so that the handlers and columns are in place when the
    // rows are shown.
    if (program >= 3 && program <= 8) OfferSharing();
    const bool hasCodeList = program == MissingDayReasons || program == ExitReasons;
    mnXMLYukle->SetVisible(hasCodeList);
    if (hasCodeList) SetPopupMenu(EkIslem);
    ShowGrup_Form(options_.caption, options_.codeCaption, options_.nameCaption, u"GRUP_KOD"_s, u"GRUP_ISIM"_s, Grup_ds);
}

// A ticked box gives -1; otherwise, in a session with business unit 2, the result is 2.
int TGrupGiris::BusinessUnit() const {
    return cbIsletme_Kodu->Checked() ? AllBusinessUnits : PayrollSession().Isletme_Kodu;
}

void TGrupGiris::OfferSharing() {
    cbIsletme_Kodu->SetCaption(GetIdText(14327));
    cbIsletme_Kodu->SetVisible(true);
    Qu_Grup->DefDBValExceptions = u"ISLETME_KODU"_s;  // the check box decides, not the session's business unit
    // The box follows the current row, so moving to another code changes it without a click.
    Grup_ds->OnDataChange = [this](TObject*, TField*) { cbIsletme_Kodu->SetChecked(IsShared(*Qu_Grup)); };
    const auto store = [this](TObject*) { Qu_Grup->FieldByName(u"ISLETME_KODU")->SetAsInteger(BusinessUnit()); };
    // Also sets the unit when the user never touched the box, which a new row needs because the
    // default is switched off above.
    Qu_Grup->BeforePost = store;
    cbIsletme_Kodu->OnClick = [this, store](TObject* Sender) {
        // A click that already agrees with the row writes nothing, so showing a row in the box
        // does not change that row.
        if (cbIsletme_Kodu->Checked() != IsShared(*Qu_Grup)) store(Sender);
    };

    // The three fields fill columns 1 to 3, hence four columns in all. The last one shows a text
    // instead of the stored number.
    constexpr int sharedColumn = 3;
    Liste->SetColCount(sharedColumn + 1);
    for (const QString& field : {u"GRUP_KOD"_s, u"GRUP_ISIM"_s, u"ISLETME_KODU"_s})
        Liste->StrColumns()->Add()->DataField = field;
    Liste->ColumnAt(sharedColumn)->SetTitle(GetIdText(14328));
    Liste->OnWriteData = [this](int row) {
        Liste->SetCells(sharedColumn, row, GetIdText(IsShared(*Liste->GridQuery()) ? 175 : 176));
    };
}

void TGrupGiris::mnXMLYukleClick(TObject*) {
    const bool isExits = ZelPrgNo() == ExitReasons;
    const QString name = isExits ? u"EK_DOSYALAR\\CIKISNEDEN.XML"_s : u"EK_DOSYALAR\\EKSIKGUNKOD.XML"_s;
    const QString path = FindFileBelow(GetProgramFolder(), name);
    if (path.isEmpty()) Refuse(*Kod, NativePath(GetProgramFolder() + name) + u' ' + GetIdText(1760));
    // Rights and unsaved input are checked before the list is loaded and before questions about
    // existing codes are asked.
    if (!CheckUserRight(ZelMdlNo(), ZelPrgNo(), InsertOperation, EmptyDate, true, false, {}) ||
        !MayLeaveRecord(*Qu_Grup))
        return;

    const QString& table = options_.table;
    // Called by StoreCodeList for each code that is already there; a refusal keeps the old name of
    // that code alone.
    const auto mayRename = [&](const QString& code) {
        const QString isThere = isExits ? GetIdText(1761) + table : GetIdText(1764) + u' ' + table;
        return Agrees(code + u' ' + isThere + u' ' + GetIdText(1762));
    };
    try {
        StoreCodeList(table, isExits ? LoadExitReasonList(path) : LoadMissingDayReasonList(path), mayRename);
    } catch (const Exception& error) {
        // Puts a general message before the cause. The table is unchanged at this point, as the
        // list is stored completely or not at all.
        throw Exception(GetIdText(1763) + u"\r\n"_s + error.Message());
    }
    ShowMessageBox(GetIdText(1765), InformationMessage);
    // The list was stored past the form's query, so the rows must be read again to appear.
    ReadAgain();
}

#include "moc_grup_giris.cpp"
