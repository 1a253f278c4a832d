#pragma once

#include "framework/forms/zel_form.h"
#include "framework/visuals/data_vis.form.h"
#include "framework/visuals/dw_engine.h"

// The visual whose conditions are being edited.
class TDWEngineForTest {
public:
    explicit TDWEngineForTest(int visual) : Yerlesim{TGorsel::Read(visual), {}, 0} {}
    TDWEngineForTest(std::shared_ptr<TGorsel> visual, int dataSet);  // a visual that is not stored yet

    QStringList GetFields() const;  // runs the data set to read them
    void ShowTestForm(TComponent* owner) const;

    TYerlesim Yerlesim;
    VisualRestrictions FilterDic;
};

// The window that adds visuals to the form that opens it. The rows of each visual can be limited by values from the
// form's edits or from queries.
class TfrmDataVis : public TZelForm, public TfrmDataVisComponents {
    Q_OBJECT

public:
    // `edits` contains the form's edits as "name|text".
    TfrmDataVis(TBasisZelForm& owner, const QStringList& edits);

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void pgMainChanging(TObject* Sender, bool& AllowChange);
    void btnNewClick(TObject* Sender);
    void btnDelClick(TObject* Sender);
    void btnPostClick(TObject* Sender);

    void QueryAfterOpen(TObject* Sender);
    void QueryAfterInsert(TObject* Sender);
    void QueryBeforePost(TObject* Sender);
    void QueryBeforeDelete(TObject* Sender);
    void QueryAfterDelete(TObject* Sender);
    void dsQueryDataChange(TObject* Sender, TField* Field);
    void edtGorselExit(TObject* Sender);
    void RehberBtn1Click(TObject* Sender);
    void lblGorselZellinkExecute(TObject* Sender);
    void GolgeGorselEnter(TObject* Sender);
    void grdMainWriteData(int record);
    void grdMainAfterNavigate(TObject* Sender);

    void tsKisitShow(TObject* Sender);
    void QryKisitAfterInsert(TObject* Sender);
    void QryKisitBeforePost(TObject* Sender);
    void rgKisitKaynagiChange(TObject* Sender);
    void GolgeKisitEnter(TObject* Sender);
    void grdKisitWriteData(int record);
    void btnTestClick(TObject* Sender);

private:
    TXQuery& ShownQuery() const { return ShowsConditions() ? *QryKisit : *Query; }
    bool ShowsConditions() const;
    void SetupSubeIsletme();
    void ShowVisual(int id);
    bool FindVisual(int id);
    void SaveVisual();
    bool CheckGorselScope() const;
    QString ConditionsSql() const;

    const QString fFormName;
    QStringList editNames_;
    QStringList fDegerList;  // texts of these edits when the window was opened
    std::optional<TDWEngineForTest> DWEngineForTest;
};
