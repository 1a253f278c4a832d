// Compares reading a form resource of 200 components with creating the same components in code.

#include <benchmark/benchmark.h>

#include "platform/components/data_module.h"
#include "platform/components/form_parser.h"
#include "platform/components/form_resource.h"

// Has a property of each sort that the resource text below sets: texts, numbers, a truth value, an
// enumeration and a reference to another component.
class TBenchEdit : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Text MEMBER Text)
    Q_PROPERTY(QString DataField MEMBER DataField)
    Q_PROPERTY(int Width MEMBER Width)
    Q_PROPERTY(int MaxLength MEMBER MaxLength)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(TAlignment Alignment MEMBER Alignment)
    Q_PROPERTY(TBenchEdit* Next MEMBER Next)

public:
    enum class TAlignment { taLeft, taRight };
    Q_ENUM(TAlignment)

    using TComponent::TComponent;

    QString Text, DataField;
    int Width = 0, MaxLength = 0;
    bool ReadOnly = false;
    TAlignment Alignment = TAlignment::taLeft;
    TBenchEdit* Next = nullptr;
};

// Adds nothing of its own. It gives OpenFromResource a class whose meta-object the resource can be
// tied to.
class TBenchForm : public TDataModule {
    Q_OBJECT

public:
    using TDataModule::TDataModule;
};

namespace {

// Used by both the resource text and MakeInCode, so that the results are comparable.
constexpr int Count = 200;

const ClassRegistration<TBenchEdit> registration;

QByteArray BuildResourceText() {
    QByteArray text = "object BenchForm: TBenchForm\n";
    // Each Next names the edit that follows, and the remainder leads from Edit199 back to Edit0.
    // All references but the last therefore point to a component that comes later in the text.
    for (int i = 0; i < Count; ++i)
        text += "  object Edit" + QByteArray::number(i) +
                ": TBenchEdit\n    Tag = 154\n    Text = 'Sicil No'\n    DataField = 'SICILNO'\n    Width = 80\n"
                "    MaxLength = 8\n    ReadOnly = True\n    Alignment = taRight\n    Next = Edit" +
                QByteArray::number((i + 1) % Count) + "\n  end\n";
    return text + "end\n";
}

// Measures the parser alone: the text is built and converted before the loop, and no component is
// created.
void Parse(benchmark::State& state) {
    const QString text = QString::fromUtf8(BuildResourceText());
    for (auto _ : state) benchmark::DoNotOptimize(ParseForm(text, u"bench"_s));
}

void OpenFromResource(benchmark::State& state) {
    // Static, because the benchmark library may call this function several times while it looks
    // for a suitable number of iterations.
    static const QByteArray text = BuildResourceText();
    const auto nothing = [](TComponent&, FormResource::Components) {};
    // Constructed before the loop, so this isn't part of the measured time.
    const FormResource resource(&TBenchForm::staticMetaObject, "bench", text, nothing, nothing);
    // Deleting the form is measured as well, as it is in MakeInCode, where the form goes out of
    // scope in each iteration.
    for (auto _ : state) delete CreateComponent<TBenchForm>();
}

void MakeInCode(benchmark::State& state) {
    for (auto _ : state) {
        TComponent form;
        std::vector<TBenchEdit*> edits;
        for (int i = 0; i < Count; ++i) {
            auto* edit = new TBenchEdit(&form);
            // Setting a name compares it with those of all components that the form already owns,
            // including this one. For 200 edits that makes 1 + 2 + … + 200 = 20,100 comparisons in
            // each iteration.
            edit->SetName(u"Edit"_s + QString::number(i));
            edit->Tag = 154;
            edit->Text = u"Sicil No"_s;
            edit->DataField = u"SICILNO"_s;
            edit->Width = 80;
            edit->MaxLength = 8;
            edit->ReadOnly = true;
            edit->Alignment = TBenchEdit::TAlignment::taRight;
            edits.push_back(edit);
        }
        // Needs a second loop, since the next edit doesn't exist yet while the first loop runs.
        // The remainder closes the ring as in the resource text.
        for (size_t i = 0; i < edits.size(); ++i) edits[i]->Next = edits[(i + 1) % edits.size()];
    }
}

}  // namespace

BENCHMARK(MakeInCode)->Unit(benchmark::kMicrosecond);
BENCHMARK(OpenFromResource)->Unit(benchmark::kMicrosecond);
BENCHMARK(Parse)->Unit(benchmark::kMicrosecond);

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

#include "form_reading.moc"
