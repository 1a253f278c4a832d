#include "framework/grids/grid_texts.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/grids/cx_texts.h"
#include "platform/runtime/exceptions.h"

namespace {

// Each line has the number of a common text and the English text that it replaces. Further texts on the line have the
// following numbers. "-" skips a number, because its text is the same as in a line above.
const QString Texts =
    uR"(
5428 You cannot create recursive levels / Delete record? / Delete all selected records? / <No data to display>
5432 Click here to add a new row / <Filter is Empty> / Columns / Customization
5436 Drag a column header here to group by that column / Click here to show/hide/move columns / Bands
5439 Click here to show/hide/move bands / Rows
2584 Customize...
5443 cxGrid does not exist / Component does not exist / Import error / Grid view does not exist

1230 equals / is less than / is less than or equal to / is greater than / is greater than or equal to / between
4214 does not equal / like / not like
5447 not between / in / not in
4120 is tomorrow / is yesterday / is next week / is last week / is next month / is last month / is next year / is last year
4104 is today
5453 is this week / is this month / is this year / is not blank
1216 and / or
1912 not
2624 blank
4193 is blank
4280 begins with
5457 does not begin with / ends with / does not end with / contains / does not contain
779 (All)
50 (Custom...)
5462 (Blanks) / (NonBlanks)

1216 AND / OR
5464 NOT AND / NOT OR / Filter / Add &Condition / Add &Group / &Remove Row / Clear &All
5471 press the button to add a new condition / applies to the following conditions / <root> / <empty>
5475 Can't build filter from source / Custom Filter / Invalid value / Use / to represent any single character
5480 to represent any series of characters / Show rows where: / Filter builder / Open an existing filter
5484 Save the active filter to file / &Save As... / &Open... / &Apply / Filters (*.flt)|*.flt / Apply Filter
7247 Click here to define a filter
23 OK / Cancel

7036 Data / Drop Filter Fields Here / Drop Data Fields Here / Drop Row Fields Here / Drop Column Fields Here
7041 Grand Total / - / Add To / Drag Items to the PivotGrid / PivotGrid Field List / Measure Groups
7047 Row Area / Column Area / Filter Area / Data Area / %s Total / %s Count / %s Sum / %s Min / %s Max / %s Average
7057 %s StdDev / %s StdDevP / %s Var / %s VarP / %s Custom / Others / (Show All) / - / - / Qtr %d
7067 Field must be in data area! / Invalid layout! / Not implemented yet! / Hide / Order / Move to Beginning / Move to End
7074 Move to Left / Move to Right / Expand / Collapse / Expand All / Collapse All / Show Field List / Hide Field List
7082 Show Prefilter Dialog
7085 Remove All Sorting / <Prefilter is Empty> / Prefilter... / Connect using / Analysis server / Cube file / File / Server
7093 Database / Cube / Measures / KPIs / Sets / Unsupported data provider version:%d / Invalid %s cube name.
7100 Provider version doesn't match the OLAP data source version / Update / Defer Layout Update
7103 Drag fields to the pivot grid / Drag fields between areas below:
7109 Areas Section Only (1 by 4) / Areas Section Only (2 by 2) / Fields Section and Areas Section Stacked
7112 Fields Section and Areas Section Side-By-Side / Fields Section Only / Bad / Neutral / Good / Going Down / No Change
7119 Going Up
)"_s;

}  // namespace

void LocalizeGridTexts() {
    constexpr int english = 1;
    if (Session().Zelvar_Dil() == english) return;
    try {
        for (const QString& line : Texts.split(u'\n', Qt::SkipEmptyParts)) {
            int number = line.section(u' ', 0, 0).toInt();
            for (const QString& text : line.section(u' ', 1).split(u" / "_s)) {
                if (text != u"-") SetCxText(text, GetTextById(-number));
                ++number;
            }
        }
        SetCxText(u"Missing an intermediary component!\r\nPlease add a %s component to the form."_s,
                  GetTextById(-5441) + u"\r\n"_s + GetTextById(-5442));
        SetCxText(u"untitled.flt"_s, u"isimsiz.flt"_s);
    } catch (const Exception&) {
        // The remaining texts stay as they are.
    }
}
