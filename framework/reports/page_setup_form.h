#pragma once

#include <QPointer>

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/page_setup_form.form.h"
#include "framework/reports/stored_page_setup.h"

class IRaporBook;
class TCanvas;

// Opens the window for the page set-up of a classic book; does nothing for the other book. Without a `reportUnqId` the
// set-up isn't stored.
void SayfaDuzeniGoster(IRaporBook& book, const QString& reportCaption, const QString& reportUnqId);

// The window for the margins, header, footer and other print settings of the current sheet.
class TPrinterForm : public TBasisZelForm, public TPrinterFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void PictureChanged(TObject* Sender);
    void CenteringPaint(TObject* Sender, TCanvas& canvas);
    void OrderPaint(TObject* Sender, TCanvas& canvas);
    void WhichClick(TObject* Sender);
    void OptionsSelect(TObject* Sender);
    void NewTextClick(TObject* Sender);
    void PlaceholderClick(TObject* Sender);
    void ChooseFontClick(TObject* Sender);
    void EditorOkClick(TObject* Sender);
    void EditorCancelClick(TObject* Sender);
    void PrintItClick(TObject* Sender);
    void SetUpPrinterClick(TObject* Sender);
    void OkClick(TObject* Sender);

    QPointer<TComponent> Book;  // a TRaporBookFormulaOne
    QString ReportUnqId;

private:
    TStringGrid& ChosenGrid() const;
    void ShowEditor(bool isOpen);
    void ShowChoices();
    void ReadChoices();  // raises EConvertError for an invalid number
    void ApplyChoices();

    StoredPageSetup choices_;
    QString OrjHeader, OrjFooter;  // header codes of the two grids when the window opened
};
