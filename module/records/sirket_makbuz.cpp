/*
 * Edits rows of kart3x through the common table editor, limited by the workplace filter. Year and
 * month are checked when their fields are left, and the year once more before the post.
 */
#include "module/records/sirket_makbuz.h"

#include "module/shell/table_editor_parts.h"
#include "platform/runtime/number_text.h"

#include "module/records/sirket_makbuz.form.inc"

namespace {
const ProgramForm<TsirketMakbuz> registration;
}

void TsirketMakbuz::FormCreate(TObject*) {
    EditTable({.source = kart3x_ds,
               .select = Sql(u"select * from kart3x where %1", Raw(BuildWorkplaceFilter())),
               .list = Liste,
               .newRow = {{u"isyeri"_s, CurrentCompany()}}});
}

// Text that isn't a number also gives 0 and is refused.
void TsirketMakbuz::YilExit(TObject*) {
    if (Yil->TypedKey().toInt() == 0) Refuse(*Yil, EmptyFieldText);
}

void TsirketMakbuz::AyExit(TObject*) {
    constexpr int wrongMonthText = 570;
    if (Ay->TypedKey().isEmpty()) Refuse(*Ay, EmptyFieldText);
    const std::optional<qint64> month = ParseInt(Ay->TypedKey());
    // 0 is accepted besides 1 to 12.
    if (!month || *month < 0 || *month > 12) Refuse(*Ay, wrongMonthText);
}

// A save can come without the year field ever having been entered, and then YilExit hasn't run.
void TsirketMakbuz::kart3xBeforePost(TObject*) {
    if (Count(*kart3x, u"KART_YIL") == 0) Refuse(*Yil, EmptyFieldText);
}

#include "moc_sirket_makbuz.cpp"
