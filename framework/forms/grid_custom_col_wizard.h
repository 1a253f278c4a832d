#pragma once

#include "framework/forms/zel_form.h"
#include "framework/forms/grid_custom_col_wizard.form.h"

class TField;
struct TGridColumnExt;

// A window in which users define their own columns of one grid. A column is stored only if the grid's statement runs
// with it. The grid shows it when its form is opened again.
class TGridCustomColWizard : public TZelForm, public TGridCustomColWizardComponents {
    Q_OBJECT

public:
    explicit TGridCustomColWizard(TComponent* AOwner = nullptr, const TControl* AGridControl = nullptr,
                                  QString AGridOrjinalQuery = {});
    static TGridCustomColWizard* AlterCreate(TComponent* AOwner, const TControl* AGridControl,
                                             const QString& AGridOrjinalQuery);
    static void ShowWizard(TComponent* AOwner, const QString& AGridOrjinalQuery, const TControl* AGridControl);

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void dsGridCustomColStateChange(TObject* Sender);
    void dsGridCustomColDataChange(TObject* Sender, TField* Field);
    void XqGridCustomColAfterInsert(TObject* Sender);
    void XqGridCustomColAfterCancel(TObject* Sender);
    void XqGridCustomColBeforePost(TObject* Sender);
    void memoSQLColumnExit(TObject* Sender);
    void GolgeTextEnter(TObject* Sender);

private:
    void ShowTexts();
    void OfferNumberKinds();
    void SetUpBranchPanel();
    void ShowNumberKindOfRow(int record);
    void ConnectNavigator();
    TField& Column(QStringView name) const;
    TGridColumnExt EditedColumn() const;
    bool ValidateColumn() const;

    const TControl* gridControl_;
    QString fGridOrjinalQuery;
    QString fGridControlName;
};
