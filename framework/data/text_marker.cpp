/*
 * Replaces a stored marker by the numbered text it refers to; what follows the marker is either
 * one number or a module and a number split at the first comma.
 */
#include "framework/data/text_marker.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/module_numbers.h"
#include "platform/runtime/number_text.h"

namespace {
constexpr QStringView Marker = u"__@@##__";
}

bool IsTextMarker(QStringView stored) { return stored.startsWith(u'_') && stored.startsWith(Marker); }

QString ResolveTextMarker(const QString& stored) {
    constexpr int commonTexts = 23;
    if (!IsTextMarker(stored)) return stored;
    const QString rest = stored.sliced(Marker.size());
    const qsizetype comma = rest.indexOf(u',');
    if (comma < 0) return GetIdText(int(TextToIntStrict(rest))).remove(u'&');
    const int module = int(TextToIntStrict(rest.first(comma)));
    const int number = int(TextToIntStrict(rest.sliced(comma + 1)));
    // Common texts are looked up by their negative number: "23,15" asks for -15.
    if (module == commonTexts) return GetTextById(-number).remove(u'&');
    GetModulIndex(module);
    return GetTextById(number, module).remove(u'&');
}
