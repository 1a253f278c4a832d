/*
 * Finds source places and statement starts by binary search in a procedure's marks, and class
 * members by a linear search for their names.
 */
#include "platform/script/script_program.h"

#include <algorithm>

// Needs marks sorted by instruction. With marks at 0, 4 and 9, instruction 6 belongs to the mark
// at 4; before the first mark the result is a default place.
ScriptPosition ScriptProcedure::PositionOf(int instruction) const {
    const auto nextMark = std::upper_bound(marks.begin(), marks.end(), instruction,
                                           [](int at, const Mark& mark) { return at < mark.instruction; });
    return nextMark == marks.begin() ? ScriptPosition() : std::prev(nextMark)->place;
}

int ScriptProcedure::NextStatement(int instruction) const {
    const auto nextMark = std::upper_bound(marks.begin(), marks.end(), instruction,
                                           [](int at, const Mark& mark) { return at < mark.instruction; });
    // With marks at 0, 4 and 9, instruction 4 leads to 9. After the last mark, the last
    // instruction of the code is the target.
    return nextMark == marks.end() ? int(code.size()) - 1 : nextMark->instruction;
}

int ScriptClass::FindField(QStringView wanted) const {
    const auto found = std::find_if(fields.begin(), fields.end(),
                                    [&](const Field& field) { return SameScriptName(field.name, wanted); });
    return found == fields.end() ? -1 : int(found - fields.begin());
}

const ScriptProcedure* ScriptClass::Find(QStringView wanted, ProcedureTree::Kind kind) const {
    for (const ScriptProcedure& procedure : procedures)
        if (procedure.kind == kind && SameScriptName(procedure.name, wanted)) return &procedure;
    return nullptr;
}

const ScriptProcedure* ScriptClass::FindCallable(QStringView wanted) const {
    using K = ProcedureTree::Kind;
    // The order decides when several kinds share the name: Get comes first.
    for (const K kind : {K::Get, K::Function, K::Sub})
        if (const ScriptProcedure* procedure = Find(wanted, kind)) return procedure;
    return nullptr;
}
