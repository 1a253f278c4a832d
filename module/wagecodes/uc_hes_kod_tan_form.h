#pragma once

#include "module/shell/pchild_form.h"
#include "module/wagecodes/uc_hes_kod_tan_form.form.h"

class TDataSet;
class TField;

// Edits the wage codes of the company's month and their items: a page for the codes, and one for each kind of item of
// the chosen code. A changed item also changes the payroll lines of the employees who have the code.
class TUcHesKodTanForm : public TPFormChild, public TUcHesKodTanFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);

    void HesapAfterInsert(TObject* Sender);
    void HesapBeforePost(TObject* Sender);
    void HesapAfterPost(TObject* Sender);
    void HesapBeforeDelete(TObject* Sender);
    void HesapAfterDelete(TObject* Sender);
    void HesapDegisti(TObject* Sender, TField* Field);

    void KalemAfterInsert(TObject* Sender);
    void KalemBeforePost(TObject* Sender);
    void KalemAfterPost(TObject* Sender);
    void KalemBeforeDelete(TObject* Sender);
    void KalemAfterDelete(TObject* Sender);
    void KalemDegisti(TObject* Sender, TField* Field);

    void DurumDegisti(TObject* Sender);
    void SayfalarChanging(TObject* Sender, bool& AllowChange);
    void SayfalarChange(TObject* Sender);
    void HesapSayfaExit(TObject* Sender);

    void HesapKoduExit(TObject* Sender);
    void HesapKoduRehClick(TObject* Sender);
    void SiraNoExit(TObject* Sender);
    void SiraNoRehClick(TObject* Sender);
    void CarpanExit(TObject* Sender);
    void GunHesExit(TObject* Sender);
    void SskGunExit(TObject* Sender);
    void GunHesChange(TObject* Sender);
    void GolgeEnter(TObject* Sender);
    void TabloDblClick(TObject* Sender);

private:
    // The page of one kind of item.
    struct ItemPage {
        int type;
        TTabSheet* sheet;
        TXQuery* query;
        TDataSource* source;
        TPanel* fields;
        TZelEdit* code;
        TZelEdit* number;
        TZelEdit* name;
        TZelvarGrid* table;

        // Values of the current item before they were changed.
        QString Eski_carpanlar;
        double Eski_MemurCdeg = 0;
        double Eski_IsciCDeg = 0;
        int Eski_NeteYazilsin = 0;
        QString Eski_TutarScript;
        bool wasDue = true;
    };

    void FillChoices();
    void PrepareCodesTable();
    void PrepareItemsTable(ItemPage& page);
    ItemPage* ActiveItemPage();             // null on the page of the codes
    ItemPage& PageOf(const TObject* part);  // `part` is its query, its source or one of its controls
    QString Code() const;
    bool IsDefaultCode() const;
    void GoToKey();

    void ChooseCode(const QString& code);
    void StoreCode();
    void OpenItems(ItemPage& page);
    void ChooseItem(ItemPage& page, int number);
    void SetItemKey(const ItemPage& page) const;

    template <class Editor>
    void EditFormula(const ItemPage& page, QStringView kindColumn);
    bool IsItemChanged(const ItemPage& page) const;
    void Qu_BeforePost(const ItemPage& page);

    std::vector<ItemPage> pages_;
    bool postsNewCode_ = false;
    bool postsNewItem_ = false;
    QString silinecek_hesap_kodu;
};
