/*
 * Tests ownership, names, notifications and events of components, and the reporting of exceptions
 * by Guarded. The helper classes write what happens to them into string lists, so that a test can
 * compare the exact order of the calls and not just their effects.
 */
#include "platform/components/component.h"

#include <gtest/gtest.h>

#include "platform/components/guarded.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"

namespace {

struct Watcher : TComponent {
    using TComponent::TComponent;
    QStringList seen;
    void Notification(TComponent* component, Operation operation) override {
        // Writes + or - for the operation, then 1 if the component is the expected one and 0 if
        // not.
        seen.append((operation == Operation::Insert ? u"+"_s : u"-"_s) + QString::number(component == expected));
    }
    const TComponent* expected = nullptr;
};

// Stands in for a form: logs its creation, its destruction and the calls of its handler.
struct Owner : TComponent {
    explicit Owner(QStringList& log) : log(log) {}
    ~Owner() override { log.append(u"~Owner"_s); }
    void AfterConstruction() override { log.append(u"create"_s); }
    void BeforeDestruction() override { log.append(u"destroy"_s); }
    void Changed(TObject*) { log.append(u"changed"_s); }
    QStringList& log;
};

struct FiringInDestructor : TComponent {
    using TComponent::TComponent;
    ~FiringInDestructor() override { OnChange(this); }
    TNotifyEvent OnChange;
};

}  // namespace

TEST(Component, OwnerFindsComponentsByNameIgnoringCase) {
    TComponent owner;
    auto* first = new TComponent(&owner);
    first->SetName(u"SicNo"_s);
    auto* second = new TComponent(&owner);
    EXPECT_EQ(owner.FindComponent(u"SICNO"), first);
    // The second component has no name yet, and an empty name must not find it.
    EXPECT_EQ(owner.FindComponent(u""), nullptr);
    EXPECT_THROW(second->SetName(u"sicno"_s), EComponentError);
    EXPECT_THROW(second->SetName(u"1a"_s), EComponentError);
    EXPECT_THROW(second->SetName(u"a b"_s), EComponentError);
    EXPECT_EQ(second->ComponentIndex(), 1);
    EXPECT_THROW(owner.Component(2), EListError);
    delete first;
    EXPECT_EQ(owner.ComponentCount(), 1);
}

TEST(Component, DeletedComponentNotifiesOwnerAndListeners) {
    Watcher owner, stranger;
    auto* component = new TComponent(&owner);
    owner.expected = stranger.expected = component;
    // Registered twice on purpose: the list below must still hold a single notification.
    stranger.FreeNotification(component);
    stranger.FreeNotification(component);
    delete component;
    // The insertion gives +0 because it happens in the constructor, before `expected` is set. The
    // removal then gives -1.
    EXPECT_EQ(owner.seen, (QStringList{u"+0"_s, u"-1"_s}));
    EXPECT_EQ(stranger.seen, QStringList{u"-1"_s});

    auto* listener = new Watcher;
    TComponent lasting;
    listener->FreeNotification(&lasting);
    delete listener;  // `lasting` must not notify the deleted listener any more
}

TEST(Component, HandlesNoEventsOnceItsDestructorRuns) {
    QStringList log;
    auto* owner = CreateComponent<Owner>(log);
    auto* child = new FiringInDestructor(owner);
    child->OnChange = {owner, &Owner::Changed, u"Changed"_s};
    child->OnChange(child);
    // Deleted through the base class, so that the shutdown steps must also work when the caller
    // knows just a QObject.
    QObject* asBaseClass = owner;
    delete asBaseClass;  // the child's destructor fires OnChange, but the owner's handler must not run any more
    // "changed" comes once, from the direct call above. A second one after "destroy" would mean
    // that the handler ran on a half-destroyed owner.
    EXPECT_EQ(log.join(u' '), u"create changed destroy ~Owner"_s);
}

TEST(Event, HandlerMayClearItsOwnEvent) {
    int calls = 0;
    TNotifyEvent event;
    // An event without a handler can be called and does nothing.
    event(nullptr);
    event = {[&](TObject*) {
                 // The handler still uses its captured `calls` after clearing the event, so the
                 // event must keep the function alive until the call ends.
                 event.Clear();
                 ++calls;
             },
             u"Once"_s};
    EXPECT_EQ(event.HandlerName(), u"Once");
    const TNotifyEvent copy = event;
    EXPECT_EQ(copy, event);
    event(nullptr);
    event(nullptr);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(event.HandlerName(), u"");
    // The copy has its own handler and stays set although the original was cleared.
    EXPECT_TRUE(copy);
}

TEST(Guarded, ReportsExceptionsExceptAbort) {
    QStringList reported;
    SetExceptionReporter([&](const Exception& error) { reported.append(error.ClassName() + u' ' + error.Message()); });
    Guarded([] { throw EConvertError(u"Geçersiz tarih"_s); });
    Guarded([] { Abort(); });
    Guarded([] { throw std::runtime_error("disk dolu"); });
    SetExceptionReporter([](const Exception&) { throw EAbort(); });
    // An int is neither an Exception nor a std::exception, so it goes past the reporter to the
    // log. If it escaped, the noexcept Guarded would end the program.
    Guarded([] { throw 1; });
    // Removes the reporter, so that none set here remains for later tests.
    SetExceptionReporter({});
    EXPECT_EQ(reported, (QStringList{u"EConvertError Geçersiz tarih"_s, u"Exception disk dolu"_s}));
}
