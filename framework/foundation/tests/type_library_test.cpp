#include <gtest/gtest.h>

#include <QDir>

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/type_library.h"
#include "platform/runtime/exceptions.h"
#include "platform/services/settings_registry.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

namespace {

constexpr QStringView Library = u"{11111111-0000-0000-0000-000000000000}";
constexpr QStringView Interface = u"{22222222-0000-0000-0000-000000000000}";

class TCounter : public TBasisAutoIntfObject {
public:
    TCounter() : TBasisAutoIntfObject(u"Sayac.tlb", Interface, Library) {}
    int Count = 0;

protected:
    const AutomationMembers& Members() const override {
        static const AutomationMembers members =
            MembersOf<TCounter>(u"ICounter"_s)
                .Property(u"Count"_s, [](TCounter& counter) { return counter.Count; })
                .Method(u"Add"_s,
                        [](TCounter& counter, std::span<Variant> arguments) {
                            for (const Variant& one : arguments) counter.Count += int(one.ToInt());
                        })
                .Method(u"Set"_s,
                        [](TCounter& counter, int count, const QString& unit, bool doubled) {
                            counter.Count = doubled ? count * 2 : count;
                            return QString::number(counter.Count) + unit;
                        })
                .Default();
        return members;
    }
};

}  // namespace

TEST(TypeLibraries, InterfaceIsFoundInFileOrRegistration) {
    const TemporaryHome home;
    const QString root = home.FilePath({});
    RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(u"KokDizin"_s, root);
    const QString path = TBasisAutoIntfObject::GetTypeLibPath(u"Sayac.tlb"_s);
    EXPECT_EQ(path, QDir(root).filePath(u"ZelTLB/Sayac.tlb"_s));
    try {
        TCounter();
        FAIL();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), path + u" file could not loaded (Version 5.0)\r\nLibrary not registered"_s);
    }

    QDir(root).mkdir(u"ZelTLB"_s);
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write((Library.toString() + u" 5.0\n"_s).toUtf8());
    file.flush();
    EXPECT_THROW(TCounter(), Exception);  // the file doesn't list the interface yet
    file.write((Interface.toString() + u'\n').toUtf8());
    file.close();
    EXPECT_NO_THROW(TCounter());

    file.remove();
    const TypeLibraryEntry entry(Library, Interface);
    EXPECT_NO_THROW(TCounter());
}

TEST(AutomationMembers, MembersAreCalledByNameInAnyCase) {
    const TypeLibraryEntry entry(Library, Interface);
    TCounter counter;
    Variant arguments[] = {2, u"3"_s};
    counter.Invoke(counter.FindMember(u"ADD"), AutomationObject::Access::Call, arguments);
    const int count = counter.FindMember(u"count");
    EXPECT_EQ(counter.Invoke(count, AutomationObject::Access::Get, {}).ToInt(), 5);
    EXPECT_THROW(counter.Invoke(count, AutomationObject::Access::Put, arguments), Exception);
    EXPECT_EQ(counter.FindMember(u"Remove"), AutomationObject::NoMember);
}

TEST(AutomationMembers, ArgumentsAreConvertedToParameterTypes) {
    const TypeLibraryEntry entry(Library, Interface);
    TCounter counter;
    const auto set = [&](std::vector<Variant> arguments) {
        return counter.Invoke(AutomationObject::DefaultMember, AutomationObject::Access::Call, arguments);
    };
    EXPECT_EQ(set({u"2,5"_s, 7, 1}), Variant(u"47"_s));
    EXPECT_THROW(set({1, u"a"_s}), EAutomationError);
    EXPECT_THROW(set({u"x"_s, u"a"_s, false}), EAutomationError);
    EXPECT_EQ(counter.Count, 4);
}
