// Writes the script calls that fill a dashboard page.

#include "framework/foundation/amounts.h"
#include "framework/visuals/dw_engine.h"
#include "platform/charts/dashboard_card.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

namespace {

// A table with more columns than this gets no rows from BuildWidgetData. BuildTableColumnDefs
// still runs for it and stops at this number.
constexpr int MaxTableColumnCount = 10;

QString ToScriptArray(const QStringList& items) { return u'[' + items.join(u',') + u']'; }

// Always uses a decimal point, because a comma separates the values of a call.
QString FormatWithPoint(double value) { return FloatToText(value, FormatSettings::Invariant()); }

// The result goes into quoted literals and export cells. Bare numbers in a call must come from
// FormatWithPoint instead.
QString FormatTwoDecimals(double value) { return FormatFloatText(value, 2); }

// Removes line feeds, because the page doesn't show them.
QString DataLiteral(QString text) { return ToScriptLiteral(text.remove(u'\n')); }

// Trims each name, so "A, B" gives A and B. Empty names may remain, and ValueFields removes them.
QStringList FieldNames(const QString& list) {
    TStringList parts;
    SplitDelimitedText(u',', list, parts);
    QStringList names = parts.ToList();
    for (QString& name : names) name = name.trimmed();
    return names;
}

// Reads the current row, so the caller must have placed the data set on it. Without a caption
// field the label is empty.
QString LabelOf(const TGorsel& visual) {
    const TDataSet& rows = visual.VERISETI.Dataset;
    return visual.BASLIK_SAHASI.isEmpty() ? QString() : rows.FieldByName(visual.BASLIK_SAHASI)->AsString();
}

// Returns the fields that a widget of this type shows, or none if the definition of the visual is incomplete.
QStringList ValueFields(const TGorsel& visual, int type) {
    const QStringList first = FieldNames(visual.SAHALAR1), second = FieldNames(visual.SAHALAR2);
    // A figure or gauge can do without a caption field. A chart needs one, because it labels every
    // point.
    if (type == NoWidget || (visual.BASLIK_SAHASI.isEmpty() && type != FigureWidget && type != GaugeWidget)) return {};
    // With "A,B" in SAHALAR1 and "C" in SAHALAR2, grouped bars use A and B, bar and line uses A
    // and C, a line uses C and the other types use A.
    QStringList fields = type == GroupedBarWidget   ? first
                         : type == BarAndLineWidget ? QStringList{first.value(0), second.value(0)}
                         : type == LineWidget       ? second.mid(0, 1)
                                                    : first.mid(0, 1);
    // value(0) of an empty list is an empty name. Removing it lets callers recognise an incomplete
    // definition by the empty list.
    fields.removeAll(QString());
    return fields;
}

QString FigureData(const TGorsel& visual, const TField& field) {
    switch (field.DataType) {
        case ftSmallint:
        case ftInteger:
        case ftLargeint:
        case ftWord: return DataLiteral(FloatToText(field.AsFloat()));
        case ftFloat:
        case ftCurrency: return DataLiteral(FormatTwoDecimals(field.AsFloat()));
        default: return DataLiteral(FormatTwoDecimals(field.AsFloat()) + u' ' + LabelOf(visual));
    }
}

// The values have no names in the call, so their order is part of the format: value, label,
// minimum, maximum, then the three marks.
QString GaugeData(const TGorsel& visual, const TField& field) {
    QStringList parts{FormatWithPoint(field.AsFloat()), DataLiteral(LabelOf(visual))};
    for (const double mark : {visual.GOSTERGE_MINSDEGER, visual.GOSTERGE_MAKSDEGER, visual.GOSTERGE_YESILDEGER2,
                              visual.GOSTERGE_SARIDEGER2, visual.GOSTERGE_KIRMIZIDEGER2})
        parts.append(FormatWithPoint(mark));
    return parts.join(u',');
}

// Walks the rows once and fills the script points and the export entry together. `fields` must not
// be empty, because series.front() is read below; BuildWidgetData makes sure of that.
QString SeriesData(TGorsel& visual, int type, const QStringList& fields, TGridData_Rec& entry) {
    entry.fSutunIsim = QStringList{visual.BASLIK_SAHASI} + fields;
    std::vector<QStringList> series(size_t(fields.size()));
    for (TDataSet& rows = visual.VERISETI.Dataset; !rows.IsEmpty() && !rows.Eof(); rows.Next()) {
        const QString label = LabelOf(visual);
        // The export gets the plain label, the script the quoted one. The reference stays valid
        // because no other row is added before the next pass.
        QStringList& cells = entry.fSutunDeger.emplace_back(QStringList{label});
        for (qsizetype i = 0; i < fields.size(); ++i) {
            const double value = rows.FieldByName(fields[i])->AsFloat();
            QStringList point{DataLiteral(label), FormatWithPoint(value)};
            // Horizontal bars take the value first: the label X with 5 becomes 5, X.
            if (type == HorizontalBarWidget) point.swapItemsAt(0, 1);
            if (type == LineWidget) point.append(DataLiteral({}));
            if (type == GroupedBarWidget) point.append(DataLiteral(fields[i]));
            series[size_t(i)].append(ToScriptArray(point));
            cells.append(FormatTwoDecimals(value));
        }
    }
    // These types have one field and pass its points as a flat list. The others pass one array per
    // field: two fields and two rows give [A1,A2],[B1,B2]. AddWidgetStr adds the outer brackets.
    if (type == PieWidget || type == DonutWidget || type == BarWidget) return series.front().join(u',');
    QStringList all;
    for (const QStringList& points : series) all.append(ToScriptArray(points));
    return all.join(u',');
}

QString TableData(TDataSet& rows, TGridData_Rec& entry) {
    for (int i = 0; i < rows.FieldCount(); ++i) entry.fSutunIsim.append(rows.Field(i)->FieldName);
    QStringList lines;
    for (; !rows.IsEmpty() && !rows.Eof(); rows.Next()) {
        QStringList& cells = entry.fSutunDeger.emplace_back();
        // Each line for the page starts with a row number counted from 1. The export entry doesn't
        // contain it.
        QStringList line{QString::number(lines.size() + 1)};
        for (int i = 0; i < rows.FieldCount(); ++i) {
            cells.append(rows.Field(i)->AsString());
            line.append(DataLiteral(cells.last()));
        }
        lines.append(ToScriptArray(line));
    }
    return lines.join(u',');
}

QString BuildTableColumnDefs(const TDataSet& rows) {
    QStringList columns;
    for (int i = 0; i < std::min(rows.FieldCount(), MaxTableColumnCount); ++i)
        columns.append(u'[' + ToScriptLiteral(rows.Field(i)->FieldName) + u",70,false,true]"_s);
    return columns.join(u',');
}

}  // namespace

// For gtCubukCizgi the order of the tests matters. A horizontal bar wins over any second field
// list. Without one, "A,B" in SAHALAR1 gives grouped bars and "A" gives simple bars.
int GetScriptChartType(const TGorsel& visual) {
    switch (visual.GORSELTIPI) {
        case gtSabit: return FigureWidget;
        case gtGauge: return GaugeWidget;
        case gtPie: return PieWidget;
        case gtDonut: return DonutWidget;
        case gtTablo: return TableWidget;
        case gtCubukCizgi:
            if (visual.YATAYCUBUK == u'1') return HorizontalBarWidget;
            if (!visual.SAHALAR2.isEmpty()) return visual.SAHALAR1.isEmpty() ? LineWidget : BarAndLineWidget;
            return visual.SAHALAR1.contains(u',') ? GroupedBarWidget : BarWidget;
        default: return NoWidget;
    }
}

QString TDWEngine::InitWidgetStr(int visual) const {
    const auto found = GrafikBilgiDict.find(VisualKey(visual));
    if (found == GrafikBilgiDict.end()) return {};
    const TGrafikBilgi_Rec& chart = found->second;
    // All values go into a single arg call, so a title that contains "%2" is not taken for a
    // placeholder.
    return u"InitWidget(%1,%2,%3,true,%4)"_s.arg(ToScriptLiteral(found->first), ToScriptLiteral(chart.fGrafikBaslik),
                                                 QString::number(chart.fGrafikTip), chart.fGrafikBirim);
}

// Refreshes the data set before anything is read from it. Charts and tables also leave an entry in
// `exports`; figures and gauges don't.
QString TDWEngine::BuildWidgetData(int tab, TGorsel& visual, ExportEntries& exports) const {
    const int type = GetScriptChartType(visual);
    const QStringList fields = ValueFields(visual, type);
    // A table needs no field list, because it shows all columns of its data set.
    if (fields.isEmpty() && type != TableWidget) return {};
    const auto filters = fFilterDic.find(visual.INCKEYNO);
    visual.VERISETI.Refresh(filters == fFilterDic.end() ? QStringList() : filters->second);
    TDataSet& rows = visual.VERISETI.Dataset;

    if (type == FigureWidget || type == GaugeWidget) {
        // There is no current row to read a value from when the data set is empty.
        if (rows.IsEmpty()) return {};
        return (type == FigureWidget ? FigureData : GaugeData)(visual, *rows.FieldByName(fields.first()));
    }
    // The columns are counted after Refresh. A table that is too wide also gets no export entry.
    if (type == TableWidget && rows.FieldCount() > MaxTableColumnCount) return {};
    TGridData_Rec entry;
    const QString data = type == TableWidget ? TableData(rows, entry) : SeriesData(visual, type, fields, entry);
    exports[ExportKey(tab, visual.INCKEYNO)] = std::move(entry);
    return data;
}

QString TDWEngine::AddWidgetStr(int tab, int id, bool refresh, ExportEntries& exports) const {
    TGorsel* const visual = FindGorsel(id);
    if (!visual) return {};
    const QString key = ToScriptLiteral(VisualKey(id)), title = ToScriptLiteral(visual->BASLIK);
    // BuildWidgetData must run before BuildTableColumnDefs below, which reads the columns of the
    // refreshed data set.
    const QString type = QString::number(GetScriptChartType(*visual)), data = BuildWidgetData(tab, *visual, exports);
    // A refresh sends no title, column definitions or axis captions, just the data.
    if (refresh) return u"RefreshWidget(%1,%2,[%3])"_s.arg(key, type, data);
    if (visual->GORSELTIPI == gtTablo)
        return u"AddWidget(%1,%2,%3,[%4], [%5])"_s.arg(key, title, type, data,
                                                       BuildTableColumnDefs(visual->VERISETI.Dataset));
    // These four types have no axes, so they pass empty captions, which keeps the number of
    // arguments the same.
    const bool hasAxes = !std::ranges::count(std::array{gtSabit, gtGauge, gtPie, gtDonut}, visual->GORSELTIPI);
    return u"AddWidget(%1,%2,%3,[%4],'','',[%5,%6,''])"_s.arg(
        key, title, type, data, ToScriptLiteral(hasAxes ? visual->XSAHABASLIK : QString()),
        ToScriptLiteral(hasAxes ? visual->YSAHABASLIK : QString()));
}
