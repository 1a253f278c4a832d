/*
 * Builds the sample module and classes derived from it through CreateComponent, then checks what
 * their resources made of them: properties, typed pointers, references, handlers and names. The
 * static log of TSampleModule records the order of loading steps. Tests that compare it clear it
 * first, since it outlives the single test.
 */
#include <gtest/gtest.h>

#include "platform/components/form_reader.h"
#include "platform/components/tests/sample_child.h"
#include "platform/components/tests/sample_table.h"
#include "platform/components/timer.h"
#include "tests/support/printers.h"

TEST(FormResource, BuildsTheFormWithTypedPointersAndHandlers) {
    TSampleModule::log.clear();
    auto* module = CreateComponent<TSampleModule>();
    EXPECT_EQ(module->Name(), u"SampleModule"_s);
    EXPECT_EQ(module->Tag, 1428);
    EXPECT_EQ(module->Uyari->Interval(), 200);
    EXPECT_FALSE(module->Uyari->Enabled());
    EXPECT_EQ(module->Sicil, module->FindComponent(u"SICIL"));
    EXPECT_EQ(module->Sicil->Master(), module->Firma);
    EXPECT_EQ(int(module->Sicil->Options()), 3);
    // Quotes and letters outside ASCII must come through the resource text unchanged.
    EXPECT_EQ(module->Sicil->Filter()->Text, u"ADI = 'Ayşe'"_s);
    EXPECT_EQ(module->Sicil->Columns()->Item(1)->Source, module->Firma);
    EXPECT_EQ(module->Uyari->OnTimer.HandlerName(), u"UyariTimer"_s);
    // Fired by hand, since the timer is disabled. The "tick" in the log shows that a real handler
    // is bound and not just its name.
    module->Uyari->OnTimer(module->Uyari);
    delete module;
    // The table opens before the "create" entry, and after the table it depends on.
    EXPECT_EQ(TSampleModule::log, (QStringList{u"open SICIL after Firma"_s, u"create TSampleModule"_s, u"tick"_s}));
}

TEST(FormResource, DerivedClassChangesAndExtendsInheritedComponents) {
    TSampleModule::log.clear();
    TComponent owner;
    auto* child = CreateComponent<TSampleChild>(&owner);
    EXPECT_EQ(child->Tag, 7);
    EXPECT_EQ(child->Sicil->TableName, u"SICILAY"_s);
    EXPECT_EQ(child->Sicil->Fields()->Count(), 2);
    EXPECT_EQ(child->Ek->Master(), child->Sicil);
    EXPECT_EQ(child->Secim->Liste->TableName, u"SECIM"_s);
    // A component inside Secim refers to one of the form around it, although Secim owns it, as the
    // next line checks.
    EXPECT_EQ(child->Secim->Liste->Master(), child->Ek);
    EXPECT_EQ(child->Secim->Liste->Owner(), child->Secim);
    delete child;
    // The table opens once and as SICILAY, so the derived class's value must be in place before
    // anything opens.
    EXPECT_EQ(TSampleModule::log, (QStringList{u"open SICILAY after Firma"_s, u"child"_s, u"open SECIM"_s,
                                               u"create TSampleChild"_s, u"destroy SICILAY"_s, u"destroy child"_s}));
}

TEST(FormResource, FormMayReplaceClassesOfItsComponents) {
    // The local classes have no Q_OBJECT, so their meta-objects are those of TSampleTable and
    // TSampleModule, and Form is built from the module's resource.
    struct Table : TSampleTable {
        using TSampleTable::TSampleTable;
    };
    struct Base : TSampleModule {
        QStringList requestedClasses;
        void ReadState(FormReader& reader) override {
            // The function set before is copied into the new one, which then takes its place.
            // Without this copy the earlier function would be lost.
            reader.OnCreateComponent = [this, earlier = reader.OnCreateComponent](const QString& className,
                                                                                  TComponent* owner) -> TComponent* {
                if (TComponent* made = earlier ? earlier(className, owner) : nullptr) return made;
                requestedClasses.append(className);
                return className == u"TSampleTable" ? new Table(owner) : nullptr;
            };
            TSampleModule::ReadState(reader);
        }
    };
    struct Form : Base {
        void ReadState(FormReader& reader) override {
            // Set before Base::ReadState runs, so Base finds it as the earlier function and asks
            // it first.
            reader.OnCreateComponent = [](const QString& className, TComponent* owner) -> TComponent* {
                return className == u"TTimer" ? new TTimer(owner) : nullptr;
            };
            Base::ReadState(reader);
        }
    };
    const std::unique_ptr<Form> form(CreateComponent<Form>());
    // The timer is missing here because the earlier function had already made it, so Base recorded
    // just the two tables.
    EXPECT_EQ(form->requestedClasses, (QStringList{u"TSampleTable"_s, u"TSampleTable"_s}));
    EXPECT_TRUE(dynamic_cast<Table*>(form->Sicil));
    EXPECT_EQ(form->Sicil->Master(), form->Firma);
}

TEST(FormResource, SecondOpenFormGetsAnotherName) {
    const FormResource* resource = FormResource::Find(&TSampleModule::staticMetaObject);
    // Kept to show that building two forms doesn't parse the text again: the address must stay the
    // same.
    const FormObject* parsed = &resource->Root();
    const std::unique_ptr<TSampleModule> first(CreateComponent<TSampleModule>());
    const std::unique_ptr<TSampleModule> second(CreateComponent<TSampleModule>());
    EXPECT_EQ(&resource->Root(), parsed);
    // The first form is still open and holds the plain name.
    EXPECT_EQ(second->Name(), u"SampleModule_1"_s);

    const std::unique_ptr<TComponent> other(
        FormReader().ReadText(u"object A: TSampleTable\n  Master = SampleModule_1.Firma\nend"));
    // Both forms have a Firma, so this shows that the name with the suffix leads to the second
    // form.
    EXPECT_EQ(dynamic_cast<TSampleTable&>(*other).Master(), second->Firma);
}
