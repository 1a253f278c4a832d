#pragma once

#include "framework/forms/grid_box_params.h"
#include "framework/forms/zel_form.h"
#include "framework/forms/zel_grid_box.form.h"

class TEdit;

// The window of ShowGridBox.
class TfrmZelGridBox : public TZelForm, public TfrmZelGridBoxComponents {
    Q_OBJECT

public:
    explicit TfrmZelGridBox(const TZelGridBoxParams& params);
    // Null when there is nothing to show.
    static std::unique_ptr<TfrmZelGridBox> FormOlustur(const TZelGridBoxParams& GP);

    const TZelGridBoxParams& Params() const { return params_; }  // with the picked rows

    void FormClose(TObject* Sender, TCloseAction& Action);
    void btnNextToTableClick(TObject* Sender);
    void btnTumunuSecClick(TObject* Sender);
    void btnTumunuKaldirClick(TObject* Sender);
    void btnTamamClick(TObject* Sender);
    void btnVazgecClick(TObject* Sender);
    void pExceleGonerClick(TObject* Sender);
    void pHtmlGonderClick(TObject* Sender);
    void mniGruplamaClick(TObject* Sender);
    void pPasteFromClipBoradClick(TObject* Sender);

private:
    TcxGridTableView& View() const;
    void SetUpWindow();
    void BuildFilterPage();
    bool LoadRows();
    void SetUpColumns(const std::vector<TGridColumn>& definitions);
    void SetUpView();
    void PreSelect();
    TcxGridColumn* ColumnOfField(const QString& fieldName) const;
    const TGridColumn* DefinitionOf(const TcxGridColumn* column) const;
    QString TextOf(int record, const TcxGridColumn& column) const;
    bool IsSelectable(int record) const;
    void SetTicksOfShownRows(bool ticked, const std::function<bool(int record)>& which = {});
    std::vector<std::vector<TGridRow>> PickedRows() const;

    TZelGridBoxParams params_;
    std::vector<TEdit*> filterEdits_;      // one for each filter; null if it has no column
    std::vector<TcxGridColumn*> columns_;  // in the order of their definitions, even if the user moves them
    TcxGridColumn* ticks_ = nullptr;
    TcxGridColumn* selectable_ = nullptr;
};
