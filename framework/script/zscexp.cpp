#include "framework/script/zscexp.h"

#include <QKeyEvent>

#include "framework/foundation/messages.h"
#include "framework/script/core_objects.h"
#include "platform/controls/form.h"
#include "platform/controls/key_numbers.h"
#include "platform/controls/screen.h"

namespace {

const ClassRegistration<TZSCEXP> registration;

// The numbers of the editor's texts, in the order in which the editor expects them.
constexpr int texts[] = {1923, 1924, 1925, 1926, 1762, 1927, 1928, 1929, 1936, 1937, 1938, 1939, 1940, 1941,
                         1942, 1943, 1944, 1945, 1946, 1947, 344,  1948, 1949, 346,  1950, 364,  9,    2064,
                         2065, 1977, 2417, 2418, 2419, 2431, 2429, 25,   1558, 1559, 2430, 2432, 2420, 2428,
                         114,  2427, 2426, 2425, 2424, 2421, 2422, 2423, 44,   25,   1947, 2442};
static_assert(std::size(texts) == 54);

}  // namespace

TZSCEXP::TZSCEXP(TComponent* owner) : TZSCEX(owner), FZelvarCore(std::make_shared<ZelvarCore>(GetThreadStackGlobal())) {
    QString lines;
    for (const int number : texts) lines += GetIdText(-number) + u"\r\n"_s;
    SetLangResource(lines);
    AddDispatch(u"ZelvarCore"_s, FZelvarCore);
}

// Members that only return a library or a new object. The editor may call them to list the members of that object.
bool TZSCEXP::OnlyReturnsObject(const QString& member) const {
    return std::ranges::any_of(std::array{u"ZelLib"_s, u"GetNew"_s, u"New"_s},
                               [&](const QString& start) { return member.startsWith(start, Qt::CaseInsensitive); });
}

bool TZSCEXP::HandleWidgetEvent(QEvent& event) {
    if (event.type() != QEvent::KeyPress) return TZSCEX::HandleWidgetEvent(event);
    const auto& pressed = static_cast<const QKeyEvent&>(event);
    const quint16 key = KeyNumberOf(pressed);
    const TShiftState held = ShiftStateOf(pressed);
    if (key < Key::F1 || key > Key::F12) return false;
    if (key == Key::F3 && !held.ctrl && !held.alt) {
        RepeatFindRep(held.shift);
    } else if (TForm* const form = Screen().ActiveForm()) {
        form->HandleKey(pressed);
    }
    return true;
}

#include "moc_zscexp.cpp"
