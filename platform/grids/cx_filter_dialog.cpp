/*
 * Lets the user edit up to two conditions of a column's filter in a modal dialog. Ask creates the
 * form, ShowFilterOf fills its controls from the column, and after OK ReadFilter turns the
 * controls back into a filter for the column. ShowFilterOf must run before OkClick, which checks
 * the texts against the column stored there.
 */
#include "platform/grids/cx_filter_dialog.h"

#include "platform/controls/standard.h"
#include "platform/grids/cx_grid_column.h"
#include "platform/grids/cx_texts.h"
#include "platform/runtime/string_list.h"
#include "platform/grids/cx_filter_dialog.form.inc"

void TcxFilterDialog::Ask(TcxGridColumn& column) {
    // Events are still handled while the dialog is open, and one of them may destroy the column,
    // so the pointer is tested again before the filter is set.
    const QPointer<TcxGridColumn> asked(&column);
    const std::unique_ptr<TcxFilterDialog> dialog(CreateComponent<TcxFilterDialog>(nullptr));
    dialog->ShowFilterOf(column);
    if (dialog->ShowModal() == mrOk && asked) asked->SetFilter(dialog->ReadFilter());
}

void TcxFilterDialog::FormCreate(TObject*) {
    SetCaption(CxText(u"Custom Filter"_s));
    for (TComboBox* box : {FirstOperator, SecondOperator}) {
        // The items are added in the order of the enum, so that an item's index is its operator.
        // ShowFilterOf and ReadFilter rely on this.
        for (int what = 0; what < TcxCondition::OperatorCount; ++what)
            box->Items()->Add(TcxCondition::NameOf(TcxCondition::TOperator(what)));
        box->SetItemIndex(TcxCondition::Equal);
    }
    Both->SetCaption(CxText(u"AND"_s));
    Either->SetCaption(CxText(u"OR"_s));
    Wildcards->SetCaption(u"%1 _ %2\n%1 % %3"_s.arg(CxText(u"Use"_s), CxText(u"to represent any single character"_s),
                                                    CxText(u"to represent any series of characters"_s)));
    Ok->SetCaption(CxText(u"OK"_s));
    Cancel->SetCaption(CxText(u"Cancel"_s));
}

void TcxFilterDialog::ShowFilterOf(const TcxGridColumn& column) {
    column_ = &column;
    Conditions->SetCaption(CxText(u"Show rows where:"_s) + u' ' + column.Caption().trimmed());
    const std::vector<TcxCondition>& conditions = column.Filter().Conditions;
    for (size_t i = 0; i < conditions.size() && i < 2; ++i) {
        (i == 0 ? FirstOperator : SecondOperator)->SetItemIndex(conditions[i].Operator);
        (i == 0 ? FirstText : SecondText)->SetText(conditions[i].Text);
    }
    Either->SetChecked(column.Filter().AnyCondition);
}

// Ignores a line without a text, unless its operator needs none.
TcxColumnFilter TcxFilterDialog::ReadFilter() const {
    // Text and Values stay empty, so this filter also replaces a typed text and ticked values.
    TcxColumnFilter filter{.AnyCondition = Either->Checked()};
    for (const auto& [box, edit] : {std::pair(FirstOperator, FirstText), std::pair(SecondOperator, SecondText)}) {
        TcxCondition condition{TcxCondition::TOperator(box->ItemIndex()), edit->Text().trimmed()};
        if (!condition.NeedsText()) condition.Text.clear();
        if (!condition.NeedsText() || !condition.Text.isEmpty()) filter.Conditions.push_back(condition);
    }
    return filter;
}

// If a text can't be compared with the column's values, such as letters with amounts, this raises an error and the
// dialog stays open.
void TcxFilterDialog::OkClick(TObject*) {
    // The call is made only for its error. The converted value is dropped, because the filter
    // stores the text.
    for (const TcxCondition& condition : ReadFilter().Conditions)
        if (condition.ComparesValues()) column_->ValueOfText(condition.Text);
    ModalResult = mrOk;
}

#include "moc_cx_filter_dialog.cpp"
