/*
 * Defines which members scripts can use on objects, components and controls, and creates the
 * wrappers that offer them. A ZelPT class makes a wrapper for one object, and the wrapper's member
 * table maps script names to C++ methods or small functions. A table includes that of its base, so
 * a control also answers to the members of a component. The tables are built on first use and then
 * shared by the wrappers of the class. Wrappers lead on to others, as for an owner, a child or an
 * object property.
 */
#include "framework/script/component_wrappers.h"

#include "framework/data/zel_strings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/type_library.h"
#include "framework/script/graphics_objects.h"
#include "moc_component_wrappers.cpp"
#include "platform/components/type_info.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/memo.h"
#include "platform/runtime/handles.h"

namespace {

// These objects exist for their constructors, which run during static initialisation. Nothing
// below refers to them, so a new wrapper class has to be added here by hand.
const ClassRegistration<ZelPTObject> object;
const ClassRegistration<ZelPTComponent> component;
const ClassRegistration<ZelPTControl> control;
const ClassRegistration<ZelPTWinControl> winControl;
const ClassRegistration<ZelPTCustomEdit> customEdit;
const ClassRegistration<ZelPTMemo> memo;
const ClassRegistration<ZelPTComboBox> comboBox;
const ClassRegistration<ZelPTStrings> strings;

constexpr QStringView ComponentListId = u"{49D93508-9EB2-410D-BAC2-AEAD61E0F223}";
const TypeLibraryEntry entries[] = {
    {ComponentLibraryId, ZelPTObject::ZelTObject::GetZelIID()},
    {ComponentLibraryId, ZelPTComponent::ZelTComponent::GetZelIID()},
    {ComponentLibraryId, ZelPTControl::ZelTControl::GetZelIID()},
    {ComponentLibraryId, ZelPTWinControl::ZelTWinControl::GetZelIID()},
    {ComponentLibraryId, ZelPTCustomEdit::ZelTCustomEdit::GetZelIID()},
    {ComponentLibraryId, ZelPTMemo::ZelTMemo::GetZelIID()},
    {ComponentLibraryId, ZelPTComboBox::ZelTComboBox::GetZelIID()},
    {ComponentLibraryId, ComponentListId},
};

using ZelTComponent = ZelPTComponent::ZelTComponent;
using ZelTControl = ZelPTControl::ZelTControl;

// Returns the value of a published property. For an object this is its wrapper.
Variant ReadProperty(TComponent& component, const QString& name) {
    try {
        const PropertyInfo& property = TypeInfo::Of(&component).Get(name);
        // Tested before the general case, so that a script gets a date as a plain number.
        if (property.Kind() == PropertyKind::Date) return property.Value(&component).Number();
        if (property.Kind() != PropertyKind::Class) return property.Value(&component);
        TObject* const held = property.Object(&component);
        return held ? Variant(CreateScriptWrapper(held)) : Variant::Null();
    } catch (const EZelvarWarning&) {
        // This handler has to stand first: a warning passes through as it was raised, while the
        // one below turns other exceptions into warnings with the same text.
        throw;
    } catch (const Exception& error) {
        RaiseWarning(error.Message());
    }
}

// Looks only at the components that `owner` holds directly, not at what those own in turn.
// InheritsFrom also accepts descendants, so asking for a base class finds the components derived
// from it. The result is fixed at the time of the call; components added later don't appear in it.
std::shared_ptr<AutomationObject> ListComponentsOfClass(TComponent& owner, const QString& className) {
    std::vector<TComponent*> found;
    for (int i = 0; i < owner.ComponentCount(); ++i)
        if (owner.Component(i)->InheritsFrom(className)) found.push_back(owner.Component(i));
    return std::make_shared<ZelComponentList>(found);
}

}  // namespace

// Makes a new wrapper on every call, so two requests for the same object give two wrappers around
// it. What sets the overrides below apart is the wrapper class, which decides the members a script
// sees.
std::shared_ptr<AutomationObject> ZelPTObject::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTObject>(object);
}
std::shared_ptr<AutomationObject> ZelPTComponent::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTComponent>(object);
}
std::shared_ptr<AutomationObject> ZelPTControl::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTControl>(object);
}
std::shared_ptr<AutomationObject> ZelPTWinControl::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTWinControl>(object);
}
std::shared_ptr<AutomationObject> ZelPTCustomEdit::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTCustomEdit>(object);
}
std::shared_ptr<AutomationObject> ZelPTMemo::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTMemo>(object);
}
std::shared_ptr<AutomationObject> ZelPTComboBox::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTComboBox>(object);
}
std::shared_ptr<AutomationObject> ZelPTStrings::GetZelvarCOMInterface(TObject* object) const {
    // TZelStrings needs a TStrings, so the object is cast to a reference: one of another class
    // raises std::bad_cast here and doesn't reach the wrapper as a null pointer. `object` itself
    // must not be null.
    return std::make_shared<TZelStrings>(&dynamic_cast<TStrings&>(*object));
}

// The table is static, so that derived wrappers can include it without an instance. It is built
// once, on the first call, and must not depend on any single object: the object arrives as the
// first argument of each member.
const AutomationMembers& ZelPTObject::ZelTObject::Table() {
    static const AutomationMembers members =
        MembersOf<TObject>(u"IZelTObject"_s)
            .Property(u"ObjClassName"_s, &TObject::ClassName)
            .Method(u"InvokeEvent"_s, [](TObject& object, const QString& name) { FireEvent(&object, name); })
            .Method(u"GetObject"_s, [](TObject& object) { return HandleOf(&object); });
    return members;
}

const AutomationMembers& ZelPTComponent::ZelTComponent::Table() {
    static const AutomationMembers members =
        MembersOf<TComponent>(u"IZelTComponent"_s)
            .Includes(ZelTObject::Table())
            .Method(u"HasParent"_s, [](TComponent& component) { return component.ParentComponent() != nullptr; })
            .Item(u"Components"_s,
                  [](TComponent& component, int index) {
                      return CreateScriptWrapperAs<ZelTComponent>(component.Component(index));
                  })
            .Property(u"ComponentCount"_s, &TComponent::ComponentCount)
            .Property(u"ComponentIndex"_s, &TComponent::ComponentIndex)
            .Method(u"Owner"_s,
                    [](TComponent& component) { return CreateScriptWrapperAs<ZelTComponent>(component.Owner()); })
            .Property(
                u"Tag"_s, [](TComponent& component) { return int(component.Tag); },
                [](TComponent& component, int tag) { component.Tag = tag; })
            .Item(u"PropertyValue"_s, ReadProperty,
                  [](TComponent& component, const QString& name, const Variant& value) {
                      // Finds the property by its name at run time, as ReadProperty does, but
                      // without turning errors into warnings: an exception leaves here as it was
                      // raised.
                      TypeInfo::Of(&component).Get(name).SetValue(&component, value);
                  })
            .Item(u"ComponentList"_s, ListComponentsOfClass)
            .Property(u"Name"_s, &TComponent::Name);
    return members;
}

// A property given as a getter alone, such as ClientWidth, has no way to be written; Width has
// both. Where the C++ side has a plain field and no setter, as with Hint, a lambda assigns the
// field.
const AutomationMembers& ZelPTControl::ZelTControl::Table() {
    static const AutomationMembers members =
        MembersOf<TControl>(u"IZelTControl"_s)
            .Includes(ZelTComponent::Table())
            .Property(u"Top"_s, &TControl::Top, &TControl::SetTop)
            .Property(u"Width"_s, &TControl::Width, &TControl::SetWidth)
            .Property(u"Height"_s, &TControl::Height, &TControl::SetHeight)
            .Property(u"Left"_s, &TControl::Left, &TControl::SetLeft)
            .Method(u"BringToFront"_s, &TControl::BringToFront)
            .Method(u"Dragging"_s, &TControl::Dragging)
            .Method(u"EndDrag"_s, &TControl::EndDrag)
            .Method(u"Hide"_s, &TControl::Hide)
            .Method(u"Invalidate"_s, &TControl::Invalidate)
            .Method(u"IsRightToLeft"_s, &TControl::IsRightToLeft)
            .Method(u"Refresh"_s, &TControl::Refresh)
            .Method(u"Repaint"_s, &TControl::Repaint)
            .Method(u"SendToBack"_s, &TControl::SendToBack)
            .Method(u"Show"_s, &TControl::Show)
            .Method(u"Update"_s, &TControl::Update)
            .Property(u"ClientHeight"_s, &TControl::ClientHeight)
            .Property(u"ClientWidth"_s, &TControl::ClientWidth)
            .Property(u"ShowHint"_s, &TControl::ShowHint,
                      [](TControl& control, bool shows) { control.ShowHint = shows; })
            .Property(u"Visible"_s, &TControl::Visible, &TControl::SetVisible)
            .Property(u"Hint"_s, &TControl::Hint, [](TControl& control, const QString& hint) { control.Hint = hint; })
            .Property(u"ClientRect"_s,
                      [](TControl& control) { return std::make_shared<TZelRect>(control.ClientRect()); })
            .Method(u"Perform"_s, [](TControl& control, int message, int wParam, int lParam) {
                return int(control.Perform(message, wParam, lParam));
            });
    return members;
}

// ControlCount and Controls go together, as ComponentCount and Components of an included table do.
// An index from one pair must not be used with the other.
const AutomationMembers& ZelPTWinControl::ZelTWinControl::Table() {
    static const AutomationMembers members =
        MembersOf<TWinControl>(u"IZelTWinControl"_s)
            .Includes(ZelTControl::Table())
            .Property(u"TabStop"_s, &TWinControl::TabStop,
                      [](TWinControl& control, bool stops) { control.TabStop = stops; })
            .Method(u"CanFocus"_s, &TWinControl::CanFocus)
            .Method(u"DisableAlign"_s, &TWinControl::DisableAlign)
            .Method(u"EnableAlign"_s, &TWinControl::EnableAlign)
            .Method(u"Focused"_s, &TWinControl::Focused)
            .Method(u"Realign"_s, &TWinControl::Realign)
            .Method(u"SetFocus"_s, &TWinControl::SetFocus)
            .Method(u"UpdateControlState"_s, &TWinControl::Update)
            .Property(u"Handle"_s, [](TWinControl& control) { return HandleOf(&control); })
            .Property(u"Showing"_s, &TWinControl::Showing)
            .Property(u"TabOrder"_s, &TWinControl::TabOrder, &TWinControl::SetTabOrder)
            .Property(u"ControlCount"_s, &TWinControl::ControlCount)
            .Method(u"Controls"_s, [](TWinControl& control,
                                      int index) { return CreateScriptWrapperAs<ZelTControl>(control.Control(index)); })
            .Method(u"ScrollBy"_s, &TWinControl::ScrollBy)
            .Method(u"ScaleBy"_s, &TWinControl::ScaleBy);
    return members;
}

// The quoted names are what scripts write, and they needn't match the C++ names: CopyToClipBoard
// runs CopyToClipboard. Changing such a text breaks the scripts that use it, while a renamed
// method needs only a new pointer here.
const AutomationMembers& ZelPTCustomEdit::ZelTCustomEdit::Table() {
    static const AutomationMembers members =
        MembersOf<TCustomEdit>(u"IZelTCustomEdit"_s)
            .Includes(ZelTWinControl::Table())
            .Method(u"Clear"_s, &TCustomEdit::Clear)
            .Method(u"ClearSelection"_s, &TCustomEdit::ClearSelection)
            .Method(u"CopyToClipBoard"_s, &TCustomEdit::CopyToClipboard)
            .Method(u"CutToClipBoard"_s, &TCustomEdit::CutToClipboard)
            .Method(u"PasteFromClipBoard"_s, &TCustomEdit::PasteFromClipboard)
            .Method(u"Undo"_s, &TCustomEdit::Undo)
            .Method(u"ClearUndo"_s, &TCustomEdit::ClearUndo)
            .Method(u"SelectAll"_s, &TCustomEdit::SelectAll)
            .Property(u"SelLength"_s, &TCustomEdit::SelLength, &TCustomEdit::SetSelLength)
            .Property(u"ReadOnly"_s, &TCustomEdit::ReadOnly, &TCustomEdit::SetReadOnly)
            .Property(u"SelStart"_s, &TCustomEdit::SelStart, &TCustomEdit::SetSelStart)
            .Property(u"SelText"_s, &TCustomEdit::SelText, &TCustomEdit::SetSelText)
            .Property(u"Text"_s, &TCustomEdit::Text, &TCustomEdit::SetText);
    return members;
}

// This table sits in Members itself, without a static Table, because no other wrapper includes it.
// A wrapper derived from ZelTMemo would need it moved to a static method first.
const AutomationMembers& ZelPTMemo::ZelTMemo::Members() const {
    static const AutomationMembers members =
        MembersOf<TMemo>(u"IZelTMemo"_s)
            .Includes(ZelTCustomEdit::Table())
            .Method(u"Lines"_s, [](TMemo& memo) { return std::make_shared<TZelStrings>(memo.Lines()); })
            .Property(u"WordWrap"_s, &TMemo::WordWrap, &TMemo::SetWordWrap);
    return members;
}

// Builds on ZelTWinControl and not on ZelTCustomEdit, so SelText, Text and the clipboard methods
// of an edit aren't in this table. DropDowned is the script's name for DroppedDown.
const AutomationMembers& ZelPTComboBox::ZelTComboBox::Members() const {
    static const AutomationMembers members =
        MembersOf<TComboBox>(u"IZelTComboBox"_s)
            .Includes(ZelTWinControl::Table())
            .Property(u"AutoCloseUp"_s, &TComboBox::AutoCloseUp,
                      [](TComboBox& box, bool closes) { box.AutoCloseUp = closes; })
            .Property(u"AutoComplete"_s, &TComboBox::AutoComplete, &TComboBox::SetAutoComplete)
            .Property(u"Sorted"_s, &TComboBox::Sorted, &TComboBox::SetSorted)
            .Property(u"DropDownCount"_s, &TComboBox::DropDownCount, &TComboBox::SetDropDownCount)
            .Property(u"DropDowned"_s, &TComboBox::DroppedDown, &TComboBox::SetDroppedDown)
            .Method(u"Items"_s, [](TComboBox& box) { return std::make_shared<TZelStrings>(box.Items()); })
            .Property(u"ItemIndex"_s, &TComboBox::ItemIndex, &TComboBox::SetItemIndex);
    return members;
}

ZelComponentList::ZelComponentList(const std::vector<TComponent*>& components)
    : TBasisAutoIntfObject(ComponentTypeLibrary, ComponentListId, ComponentLibraryId),
      FCompList(components.begin(), components.end()) {}

// Indexes start at 0: with three entries, 0 to 2 are valid, and -1 and 3 raise EListError. The
// test comes before the conversion to size_t, which would turn -1 into a huge number.
std::shared_ptr<AutomationObject> ZelComponentList::Component(int index) const {
    if (index < 0 || index >= int(FCompList.size())) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return CreateScriptWrapper(FCompList[size_t(index)]);
}

// Makes the wrappers for all entries in advance, in the order of the list. They come from
// Component, the method that also serves a single index, so both ways give the same kind of
// wrapper.
std::optional<std::vector<Variant>> ZelComponentList::Items() const {
    std::vector<Variant> items;
    for (int i = 0; i < int(FCompList.size()); ++i) items.push_back(Component(i));
    return items;
}

// Count includes entries whose component has since been destroyed, as nothing removes them. It is
// the upper limit that Component tests against.
const AutomationMembers& ZelComponentList::Members() const {
    static const AutomationMembers members =
        MembersOf<ZelComponentList>(u"IZelComponentList"_s)
            .Property(u"Count"_s, [](ZelComponentList& list) { return int(list.FCompList.size()); })
            .Item(u"Items"_s, &ZelComponentList::Component);
    return members;
}
