#include <QStringList>

#include "framework/database/routines.h"

namespace {

// FN_SPLIT(text, separator) returns the parts of a text as rows. Tags store the keys of their record in one text.
Variant SplitText(std::span<const Variant> arguments, EmbeddedReader&) {
    auto rows = std::make_shared<VariantArray>();
    if (arguments[0].IsNull() || arguments[0].IsEmpty()) return rows;
    for (const QString& piece : arguments[0].ToText().split(arguments[1].ToText())) rows->items.push_back(piece);
    return rows;
}

}  // namespace

void AddTagRoutines(DatabaseDefinition& company) {
    company.functions.push_back({u"FN_SPLIT"_s, 2, SplitText, true, ftString, {ftString, ftString}, true});
}
