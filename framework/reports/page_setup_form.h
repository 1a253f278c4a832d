#pragma once

#include <QPointer>

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/page_setup_form.form.h"
#include "framework/reports/stored_page_setup.h"

class IRaporBook;
class TCanvas;

// Shows the window for a classic book, and nothing for the other. A report without an id keeps no set-up.
void SayfaDuzeniGoster(IRaporBook& book, const QString& reportCaption, const QString& reportUnqId);

// Margins, header, footer and the rest of how the current sheet is printed.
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

    QPointer<TComponent> Book;  // a classic one
    QString ReportUnqId;

private:
    TStringGrid& ChosenGrid() const;
    void ShowEditor(bool isOpen);
    void ShowChoices();
    void ReadChoices();  // refuses what is no number
    void ApplyChoices();

    StoredPageSetup choices_;
    QString OrjHeader, OrjFooter;  // of the grids as the window opened
};
