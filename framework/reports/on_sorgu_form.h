#pragma once

#include <array>

#include "framework/forms/basis_zel_form.h"
#include "framework/forms/program_forms.h"
#include "framework/forms/zelvar_schedule_task.h"
#include "framework/reports/on_sorgu_form.form.h"
#include "framework/reports/report_selection.h"

class TCustomEdit;
class TRaporForm;
class TXQuery;

// The selection form, which opens before a report or a batch program runs. The user chooses the records, their order,
// and where the report goes. The form of each report derives from this class, names the fields that can be restricted,
// and runs the report. The number of a field is its column in stquery and its line in SahaLB and OrderSahaLB. Line n of
// KisitLB shows restriction or bracket n, and line n of OrderLB shows sort level n.
class TOnSorguForm : public TBasisZelForm,
                     public TOnSorguFormComponents,
                     public ReportSelection,
                     public IZelvarScheduleTask {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    template <class Form>
    static Form* FormOlustur(const ProgramStart& start) {
        Form* form =
            start.textModulePosition >= 0
                ? Form::template DilCreate<Form>(start.owner, start.textModulePosition, start.program, start.module)
                : CreateComponent<Form>(start.owner, start.module, start.program);
        form->reportUnqId_ = start.reportId;
        return form;
    }
    const QString& ReportUnqId() const { return reportUnqId_; }  // its templates and results are stored under this id

    // --- Used by report programs ---

    // Opens a report form with the user's choices, and starts a new Thread(form, arguments...) that fills it.
    template <class Thread, class... Arguments>
    void RunReport(Arguments&&... arguments) {
        Thread::template Run<Thread>(NewRaporForm(), std::forward<Arguments>(arguments)...);
    }
    TRaporForm& NewRaporForm();
    // Passes the user's choices to the report form. Then clears the restrictions, sorting and scales here, but keeps
    // the print options.
    void MoveRaporYapi(TRaporForm& ShForm);
    TRaporForm* ActiveRaporForm() const;  // the report form that was opened last; null once it is closed

    // For programs without a report form.
    void SetWhereClause_NoSheet(TXQuery& query) const;
    void SetOrderByClause_NoSheet(TXQuery& query) const;

    void ClearRestrictions();  // also removes their lines from KisitLB
    // Adds the user's own restrictions again after ClearRestrictions. Call it when a page of the form has made its
    // restrictions anew; without the user's own, a run would include more records than he chose.
    void RestoreUsersRestrictions();
    void ForgetUsersRestrictions() { clearedSelection_.reset(); }
    void ClearSorting();
    void ClearQueryState();
    int CopyCount() const;                              // raises EConvertError
    QString ChosenFile(const TCustomEdit& edit) const;  // full name of a file on the print page, or empty

    // --- Used by templates ---

    // A template stores the value of every control that the user can set (templates/form_state.h), so a report needs no
    // code for its options. An option without a control of its own is stored in an edit that the .form file hides.

    enum FormDataKey {
        ReportKey = 1,
        FirstArrayKey = 2,
        LastArrayKey = 10,
        ScalesKey = 11,
        TemplateRowKey = 17,
        CaptionKey = 18,
        ReadsDefaultKey = 19,
        TemplateKey = 20,
    };
    static constexpr int WMRunOku = 1084, RunOkuCode = 1085;
    static constexpr int WMGETONSORGUKISITINFO = 3111;  // lists the form's dates in the template whose handle is WParam

    Variant GetData(int key) const override;
    void SetData(int key, const Variant& value) override;
    QString GetComponentDisplayName(const TComponent& component) const override;
    void ShowQueryState();  // shows what SetData has stored
    void TaslakIDForRaporCalistir(int pTaslakId);
    int ReportIncKeyNo = -1;  // number of the template that was read or saved last; -1 for none
    bool IsHiddenByResource(const TControl& control) const;
    QByteArray InitialOptions;  // the options with which the form opened

    void WndProc(TMessage& message) override;

    QString RapSvDir;  // folder for the user's report files
    QString StrSirkAdi;

    // --- Events ---

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void RaporBtn1Click(TObject* /*Sender*/) {}
    void FormulaOne1Click(TObject* Sender);
    void SpreadSheet1Click(TObject* Sender);
    void btnOkuClick(TObject* Sender);
    void HelpBtn1Click(TObject* Sender);
    void btnRefreshClick(TObject* Sender);
    void mniZamanlanmisGorevEkleClick(TObject* Sender);
    void tsGecmisShow(TObject* Sender);
    void OnSorguPContChanging(TObject* Sender, bool& AllowChange);
    void OnSorguPContChange(TObject* Sender);
    void TaslakCBClick(TObject* Sender);
    void imgShowPassClick(TObject* Sender);

    void IncBtn1Click(TObject* Sender);
    void ExcBtn1Click(TObject* Sender);
    void SahaLBKeyPress(TObject* Sender, QChar& Key);
    void KisitLBClick(TObject* Sender);
    void KisitLBDblClick(TObject* Sender);
    void KisitLBKeyPress(TObject* Sender, QChar& Key);
    void KisitLBKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void KisitTurComboChange(TObject* Sender);
    void ButtonTamamClick(TObject* Sender);
    void ButtonIptClick(TObject* Sender);
    void RehBtn1Click(TObject* Sender);
    void RehBtn2Click(TObject* Sender);
    void mnParAcClick(TObject* Sender);
    void tbParBaslaClick(TObject* Sender);
    void tbParBitirClick(TObject* Sender);

    void IncBtn2Click(TObject* Sender);
    void ExcBtn2Click(TObject* Sender);
    void OrderSahaLBKeyPress(TObject* Sender, QChar& Key);
    void OrderLBClick(TObject* Sender);
    void OrderLBDblClick(TObject* Sender);
    void OrderLBKeyPress(TObject* Sender, QChar& Key);
    void OrderLBKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void SiraOkBtnClick(TObject* Sender);
    void SiraCancelBtnClick(TObject* Sender);

protected:
    // Enables the controls that can be used now. To lock the form during a run, disable Button_Panel.
    virtual void UpdateControlStates();
    virtual bool UseWebStyleOptions() const { return true; }
    // Another table whose columns can be restricted, too, if they have a caption; and its key columns, separated by
    // ";".
    virtual QString MatchTableName() const { return {}; }
    virtual QString MatchTableKeyFields() const { return {}; }
    virtual bool UseTagField() const { return true; }
    virtual QString PermittedRecordsCondition() const { return {}; }  // see ReportSelection::PermittedCondition

    void DoCreate() override;
    void DoShow() override;
    void DoFormReady() override;
    void AfterLinkExecute(const LinkValues& Values) override;
    void UpdateActions() override;
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    void ReadColumns();
    void AddField(int field, const QString& column, int type, TFieldSourceType source);
    void AddMatchTableFields();
    void ReadSaveFolder();
    void InitScaleGrid();
    void NormalizeScaleGrid();
    void ApplyWebStylePrintOptions();
    void LoadDefaultTemplate();
    void RunWithBook(bool classic);
    void SetEditing(bool editing);

    // Implemented in on_sorgu_form_restrictions.cpp.
    int AddRestrictionLine(const QString& caption);
    void AddBracket(int bracket);
    static QString CaptionOfBracket(int bracket);
    int ParenthesisCodeAt(int row) const;
    int OpenBracketCount() const;
    bool AreRestrictionsComplete() const;
    int FieldOfLine(int row) const;
    int TypeOfLine(int row) const { return GetColumnDataTypes(FieldOfLine(row)); }
    bool IsTagLine(int row) const { return GetColumnFieldSourceType(FieldOfLine(row)) == fstTag; }
    TCustomEdit& ValueEditor(bool second) const;
    void ClearValueEditors();
    void ShowListValues(const QStringList& values);
    void LoadRestrictionIntoEditor(int row);
    void ShowRestrictionEditor(bool enabled);
    QString EditedValue(bool second);
    QString EditedValues();
    void LookupRestrictionValue(bool second);
    void CloseRestrictionEditor();

    // Implemented in on_sorgu_form_sorting.cpp.
    void ShowSortEditor(bool enabled);
    void CloseSortEditor();

    // Implemented in on_sorgu_form_hand_over.cpp.
    void HandOverSelection(TRaporForm& report) const;
    void HandOverOutputOptions(TRaporForm& report) const;
    void SetUpPrinter(TRaporForm& report) const;
    void SetUpPage(TRaporForm& report) const;
    QString CompanyLines() const;

    QString reportUnqId_;
    QString originalCaption_;
    std::vector<const TControl*> hiddenByResource_;
    qint32 activeRaporForm_ = 0;
    int templateToRead_ = 0;
    bool readsDefaultTemplate_ = false;
    bool hasFields_ = false;
    std::array<int, RestrictionCount> addedFields_{};  // fields of the restriction lines that are not stored yet
    std::optional<ReportSelection> clearedSelection_;
    QStringList listValues_;  // values of the list that is being edited
};
