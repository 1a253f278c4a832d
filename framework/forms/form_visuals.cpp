#include "framework/forms/form_visuals.h"

#include "framework/data/xquery.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/grid_box_params.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/not_installed.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/type_info.h"
#include "platform/controls/edit.h"

namespace {

enum Text { NameText = -6552, CodeText = -6646, DesignQuestion = -7202, NoVisualsText = -7203, PickText = -7204 };

// Returns the code, name and number of each visual of the form.
std::vector<QStringList> VisualsOf(const TBasisZelForm& form) {
    std::vector<QStringList> visuals;
    TXQuery query(nullptr);
    query.RecSQL(
        u"SELECT G.KOD,G.GORSELADI,G.INCKEYNO FROM FORMGORSEL F INNER JOIN DWGORSEL G ON G.INCKEYNO=F.GORSELID"
        "  INNER JOIN DWVERISETI V ON V.INCKEYNO=G.VERISETIID  WHERE F.FORMNAME="_s +
        QuotedSQLStr(form.Name()));
    for (; !query.Eof(); query.Next())
        visuals.push_back({query.Field(0)->AsString(), query.Field(1)->AsString(), query.Field(2)->AsString()});
    return visuals;
}

bool MayDesign() {
    constexpr int dashboards = 22, designer = 91;
    return Session().AdminMi() || CheckUserRight(dashboards, designer, ViewOperation, 0, false, false, {});
}

void ListEdits(const TWinControl& parent, QStringList& lines) {
    for (const TControl* control : parent.Controls()) {
        const auto* const edit = qobject_cast<const TCustomEdit*>(control);
        if (edit && !edit->Name().isEmpty() && !LowerAscii(edit->Name()).contains(u"golge"_s))
            lines.append(edit->Name() + u'|' + edit->Text());
        if (const auto* const holder = qobject_cast<const TWinControl*>(control)) ListEdits(*holder, lines);
    }
}

void Design(TBasisZelForm& form) {
    if (!DesignFormVisuals) return ShowNotInstalled(u"Görsel Tasarımı"_s);
    QStringList edits;
    ListEdits(form, edits);
    DesignFormVisuals(form, edits);
}

QStringList PickVisuals(TBasisZelForm& form, const std::vector<QStringList>& visuals) {
    if (visuals.size() == 1) return {visuals.front().back()};
    TZelGridBoxParams box(&form);
    box.Caption = GetTextById(PickText);
    box.AddGridBoxColumn({.Caption = GetTextById(CodeText), .FieldName = u"GORSELKODU"_s, .Width = 150});
    box.AddGridBoxColumn({.Caption = GetTextById(NameText), .FieldName = u"GORSELADI"_s, .Width = 320});
    box.AddGridBoxColumn({.FieldName = u"ID"_s, .Visible = false});
    box.ListSource = visuals;
    box.ReturnField = u"ID"_s;
    box.SelectionField = box.SelectionFieldDefaultValueForAll = true;
    box.SelectionFieldWidth = 60;
    box.ApplyBestFit = box.ColumnAutoWidth = false;
    box.Width = 600;
    box.Height = 300;
    ShowGridBox(box);
    return box.ResultValues();
}

VisualRestrictions RestrictionsOf(const TBasisZelForm& form, const QStringList& chosen) {
    VisualRestrictions visuals;
    TXQuery query(nullptr);
    query.RecSQL(
        u"SELECT FG.GORSELID,K.SAHA,K.KAYNAK,K.KISITDEGERI,K.OPERATOR FROM FORMGORSEL FG LEFT JOIN "
        "FORMGORSELKISIT K ON K.FORMGORSELID=FG.INCKEYNO INNER JOIN DWGORSEL G ON G.INCKEYNO=FG.GORSELID "
        "INNER JOIN DWVERISETI V ON V.INCKEYNO=G.VERISETIID  WHERE FG.FORMNAME="_s +
        QuotedSQLStr(form.Name()));
    const auto text = [&](QStringView column) { return query.FieldByName(column)->AsString(); };
    for (; !query.Eof(); query.Next()) {
        if (!chosen.contains(text(u"GORSELID"))) continue;
        QStringList& lines = visuals[text(u"GORSELID").toInt()];
        if (text(u"SAHA").isEmpty()) continue;
        QStringList values{text(u"SAHA"), text(u"OPERATOR"), text(u"KAYNAK"), text(u"KISITDEGERI")};
        if (query.FieldByName(u"KAYNAK")->AsInteger() == 0) {
            const TComponent* const source = form.FindComponent(text(u"KISITDEGERI"));
            values.append(source && IsPublished(source, u"Text") ? PropertyValue(source, u"Text").ToText() : QString());
        }
        lines.append(values.join(u'|'));
    }
    return visuals;
}

void ShowNoVisualsMessage() { ShowMessageBox(GetTextById(NoVisualsText), InformationMessage); }

}  // namespace

void ShowDV(TBasisZelForm& form) {
    const std::vector<QStringList> visuals = VisualsOf(form);
    if (MayDesign() && (visuals.empty() || ShowMessageBox(GetTextById(DesignQuestion), QuestionMessage) == mrYes))
        return Design(form);
    if (visuals.empty()) return ShowNoVisualsMessage();
    if (!ShowFormBazindaGorsel) return ShowNotInstalled(u"Form Görselleri"_s);
    const QStringList chosen = PickVisuals(form, visuals);
    if (chosen.isEmpty()) return;
    const VisualRestrictions restrictions = RestrictionsOf(form, chosen);
    if (restrictions.empty()) return ShowNoVisualsMessage();
    ShowFormBazindaGorsel(form, restrictions);
}
