#pragma once

#include "module/common/months.h"
#include "module/period/devir_ise_giris_cikis_form.form.h"
#include "module/shell/pzel_form.h"

struct TSicil {
    QString FIsyeri;
    QString FSicilNo;

    bool operator==(const TSicil&) const = default;
};

// Lists the employees who enter or leave in the new month, with a check box for each.
class TDevirIseGirisCikisForm : public TPZelForm, public TDevirIseGirisCikisFormComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;
    using Selection = std::vector<TSicil>;

    // The selections are shown as ticked rows, and get the ticked rows when the form closes. An empty `SirketList`
    // stands for the current company.
    static std::unique_ptr<TDevirIseGirisCikisForm> FormOlustur(TComponent* owner, Selection& IstenCikanlar,
                                                                Selection& IseGirenler, const QStringList& SirketList,
                                                                YearMonth newMonth);

    void tbCheckAll1Click(TObject* Sender);
    void tbCheckAll2Click(TObject* Sender);
    void tbClearAll1Click(TObject* Sender);
    void tbClearAll2Click(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);

private:
    void SetCaptions(YearMonth month);
    void FillLists(const QStringList& companies, YearMonth month);

    Selection* FIseGirenler = nullptr;
    Selection* FIstenCikanlar = nullptr;
};
