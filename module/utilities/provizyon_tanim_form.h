/*
 * Declares the window in which provisions are defined, and a lookup of the current company's
 * provisions for use elsewhere. An item is handled as an ItemKey for each of the three roles it
 * can have in a definition: the item paid, the item of the provision and the deduction.
 */
#pragma once

#include "module/shell/table_editor_form.h"
#include "module/utilities/provizyon_tanim_form.form.h"

// Declarations are enough, since both types appear here only as results of functions that are
// declared and not defined.
struct ItemKey;
struct TLookup;

// Program 241: payments that fall due in one month of the year and are accrued in the months around it.
class TProvizyonTanimForm : public TTableEditorForm, public TProvizyonTanimFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void cmbBaslangicAyChange(TObject* Sender);
    void cmbAySayisiChange(TObject* Sender);
    void dsPerprovizyonDataChange(TObject* Sender, TField* Field);
    void xgPerProvizyonWriteData(int Row);
    void rbtnProvizyonKoduClick(TObject* Sender);
    void rbtnHesapKoduClick(TObject* Sender);
    void rbtnHesSiraNoClick(TObject* Sender);
    void rbtnProSiraNoClick(TObject* Sender);
    void rbtnKesintiSiraNoClick(TObject* Sender);
    void xqPerProvizyonBeforePost(TObject* Sender);

private:
    void OfferMonths();
    void SetSpan(int first, int count);
    ItemKey PaidItem() const;
    ItemKey ProvisionItem() const;
    ItemKey DeductionItem() const;
    QString ItemNumbersSql(int kind, const QString& condition) const;
    void PickItem(TDBNEdit& number, int kind, const QString& condition = {});
};

TLookup ProvisionLookup();  // of the current company
