#include "framework/data/text_marker.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/module_numbers.h"
#include "platform/runtime/number_text.h"

QString ResolveTextMarker(const QString& stored) {
    static const QString marker = u"__@@##__"_s;
    constexpr int commonTexts = 23;
    if (!stored.startsWith(marker, Qt::CaseInsensitive)) return stored;
    const QString rest = stored.sliced(marker.size());
    const qsizetype comma = rest.indexOf(u',');
    if (comma < 0) return GetIdText(int(TextToIntStrict(rest))).remove(u'&');
    const int module = int(TextToIntStrict(rest.first(comma)));
    const int number = int(TextToIntStrict(rest.sliced(comma + 1)));
    if (module == commonTexts) return GetTextById(-number).remove(u'&');
    GetModulIndex(module);
    return GetTextById(number, module).remove(u'&');
}
