#include "framework/forms/program_forms.h"

#include <map>

namespace {

std::map<QString, ProgramForms::Maker>& Makers() {
    static auto* makers = new std::map<QString, ProgramForms::Maker>;  // not freed: forms remove themselves at exit
    return *makers;
}

}  // namespace

void ProgramForms::Add(const QString& className, Maker maker) {
    Makers().insert_or_assign(className, std::move(maker));
}
void ProgramForms::Remove(const QString& className) { Makers().erase(className); }

const ProgramForms::Maker* ProgramForms::Find(const QString& className) {
    const auto found = Makers().find(className);
    return found == Makers().end() ? nullptr : &found->second;
}
