#include "module/shell/pzel_form.h"

#include "module/engine/payroll_session.h"
#include "platform/services/settings_registry.h"

namespace {

std::optional<RegistryKey> CompanyChange() {
    return RegistryKey::Open(RegistryRoot::User, Session().FormInfoKey() + u"\\OtoSirDeg"_s);
}

}  // namespace

const TZDSVal& TPZelForm::NumberFormats() const { return ThreadPGVSession->ZDSVal; }

QString ReadOtoSirDegEmployee() {
    const auto change = CompanyChange();
    return change ? change->ReadText(u"PerKod") : QString();
}

int ReadOtoSirDegProgram() {
    const auto change = CompanyChange();
    return change ? change->ReadInteger(u"ProgramNo", -1) : -1;
}

#include "moc_pzel_form.cpp"
