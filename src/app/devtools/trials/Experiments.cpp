// Short experiments, each behind a button of the scene "Experiments". They answer in the log, which F6 shows.

#include "app/devtools/LabelledButton.h"
#include "app/devtools/trials/TestScenes.h"
#include "core/base/Debuger.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/io/Bundle.h"
#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/BoxCollider.h"
#include "engine/ui/Image.h"

#include <chrono>
#include <set>

namespace vistrel::trials {
namespace {

// Logs how long it has lived.
class CustomTimer {
public:
    CustomTimer(std::string name, int count) : _timerName(std::move(name)), _numTests(std::max(count, 1)) {}
    CustomTimer(const CustomTimer&) = delete;
    ~CustomTimer() {
        const double millis =
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        Debuger::Log(Format("{0} finished:{1:0.00}milliseconds total,{2:0.000000} millliseconds per-testfor {3} tests",
                            _timerName, millis, millis / _numTests, _numTests));
    }

private:
    std::string _timerName;
    int _numTests;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

// A name, which also tells any text in Base64.
class Student {
public:
    explicit Student(std::string name) : _name(name.empty() ? "defaultValue" : std::move(name)) {}

    const std::string& Name() const { return _name; }
    std::string operator[](std::string_view text) const {
        constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
        std::string coded;
        for (size_t at = 0; at < text.size(); at += 3) {
            uint32_t group = 0;
            for (size_t i = at; i < at + 3; ++i)
                group = group << 8 | (i < text.size() ? static_cast<uint8_t>(text[i]) : 0);
            for (size_t digit = 0; digit < 4; ++digit)
                coded += at + digit > text.size() ? '=' : digits[group >> (18 - 6 * digit) & 63];
        }
        return coded;
    }

private:
    std::string _name;
};

// Counts the devices that an exported attribution report has more than once.
void Test_20() {
    const Json report = Json::ParseOrLog(Resources::I().Read("adjustReport").value_or("[]"), "adjustReport");
    Log::Error(report.Items().size());
    std::set<std::string> ids;
    int repeats = 0;
    for (const Json& row : report.Items())
        for (const std::string_view kind : {"gps_adid", "android_uuid", "idfv"})
            if (const std::string id = row["device_info"][kind].AsString(); !id.empty()) {
                if (!ids.insert(id).second)
                    Log::Error(kind, ":", ++repeats, kind == "gps_adid" ? "  id:" + id : "");
                break;
            }
    Log::Error("count:", repeats);
    Log::Error("dic:", ids.size());
}

void Test_14() {
    constexpr const char* StudentEnmu[] = {"boy", "girl"};
    for (const size_t value : {0, 1, 2}) {
        Log::Info(value < std::size(StudentEnmu) ? StudentEnmu[value] : Concat(value));
        Log::Info(value);
    }
}

int& GetLocalRef(std::span<int> cells, bool (*test)(int)) {
    const auto found = std::ranges::find_if(cells, test);
    return found != cells.end() ? *found : throw std::runtime_error("Not found");
}

void Test_11() {
    Log::Info(123);
    int grid[] = {10, 15, 20, 25};
    GetLocalRef(grid, [](int cell) { return cell == 15; }) = 600;
    GetLocalRef(grid, [](int cell) { return cell == 20; }) = 500;
    for (const std::string& line : {Concat(grid[2]), Concat(grid[1]), Concat("Test_11"), Concat(1)})
        Log::Info(line);
}

void Test_12() {
    for (const auto& [name, age] : {std::pair{"tt", 21}, {"t2", 22}})
        Log::Info(Format("Name={0},Age={1}", name, age));
}

void Test_9() {
    for (const int last : {8, 5}) {
        std::string line;
        for (int number = 1; number <= last; ++number)
            line += Concat(number, " ");
        Log::Info(line);
    }
}

void Test_for() {
    for (int number = 0; number < 10; ++number)
        Debuger::Log(number);
}

// The formats that ResourcesUtils::ChangeFormat knows; the engine compresses no textures.
void Test_3() {
    for (const std::string_view format : {"Alpha8", "ARGB32", "ARGB4444", "ASTC_10x10", "ASTC_4x4", "ASTC_HDR_10x10",
                                          "ASTC_RGBA_10x10", "ASTC_RGB_4x4", "ETC_RGB4Crunched", "R8"})
        Debuger::Log(format, ":", format == "Alpha8" || format == "ARGB32" ? "True" : "False");
}

// Each id scores its weight and a random share of all weights; the highest score wins.
int GetRandomByWeight(const std::map<int, int>& weightsById) {
    int total = 0;
    for (const auto& [id, weight] : weightsById)
        total += weight + 1;
    std::pair<int, int> best;
    for (const auto& [id, weight] : weightsById)
        best = std::max(best, {weight + Random::Range(0, total) + 1, id});
    return best.second;
}

std::string LocalBundle() {
    return Settings::I()["developer.localBundle"].AsString();
}

struct HealthComponent : Component {
    float health = -1;
};
struct AIControllerComponent : Component {};

// What a creature without health loses. The engine has no physics, so there is no body to stop.
struct Creature {
    explicit Creature(Node& node)
        : health(node.GetOrAdd<HealthComponent>()), collider(node.GetOrAdd<BoxCollider>()),
          controller(node.GetOrAdd<AIControllerComponent>()), animator(node.Get<Skeleton>()) {}

    void TakeDamage() const {
        if (health.health >= 0)
            return;
        collider.SetEnabled(false);
        controller.SetEnabled(false);
        if (animator)
            animator->Play("death", 1);
    }

    HealthComponent& health;
    BoxCollider& collider;
    AIControllerComponent& controller;
    Skeleton* animator;
};

// The component of the scene. Its own button, thisBtn, flips the colour of the image.
class Test : public Trial {
public:
    void Wake() override {
        Log::Info("Wake");
        image = Field<Image>("image");
        text = Field<Label>("text");
        OnClick("thisBtn",
                [this] { image->color = std::exchange(change, !change) ? Color::Clear() : Color{1, 0, 0, 1}; });

        const std::pair<const char*, Action> experiments[] = {
            {"Test_1", [] { Log::Info(Random::Range(0, 5)); }},
            {"Test_2", [this] { image->SetNodeActive(false); }},
            {"Test_3", Test_3},
            {"Test_5", [this] { std::vector<SpritePtr>{image->sprite}.clear(); }},
            {"Test_6", [] { Debuger::Log(GetRandomByWeight({{120001, 1}, {120002, 1}})); }},
            {"Test_8", [] { Debuger::Log(2); }},
            {"Test_9", Test_9},
            {"Test_10", [] { std::map<std::string, std::string>{{"a", "1"}}.erase("a"); }},
            {"Test_11", Test_11},
            {"Test_12", Test_12},
            {"Test_13", [] { Log::Info(Random::Range(0, 0)); }},
            {"Test_14", Test_14},
            {"Test_15", [] { Log::Info(Format("{0}", 12)); }},
            {"Test_16", Test_16},
            {"Test_17", [] { Log::Info(Format("sss:{0} dsfdsf:\U0001F606", 15)); }},
            {"Test_18", [this] { text->SetText(ReplaceAll("ssdsf&&ssss", "&&", "\n")); }},
            {"Test_19", [] { Resources::I().Read("Configs/PriceConfig"); }},
            {"Test_20", Test_20},
            {"Test_for", Test_for},
            {"Student", [] { std::ignore = Student("aa")["aa"]; }},
            {"DoSomethingCompletelyStupid", [] { std::vector<int>(100'000).clear(); }},
            {"Func", [this] { tween::Delay(this, 3, [] { Log::Info(100); }); }},
            {"PlayAudio", [] { Debuger::Log("播放了音乐"); }},
            {"IEStreamingLoad", [] { Debuger::Log(Bundle::Open(LocalBundle()) ? "1" : "2"); }},
            {"IEStreamingLoad2", [] { Debuger::Log(files::Read(LocalBundle()) ? "1" : "2"); }},
            {"Tweens", [this] { TourTweens(); }},
            {"Tween callbacks", [this] { TourCallbacks(); }},
            {"TakeDamage_BK", [this] { Creature(image->GetNode()).TakeDamage(); }},
            {"TakeDamage", [creature = Creature(image->GetNode())] { creature.TakeDamage(); }},
            {"Look-ups", [this] { TimeLookUps(); }},
        };
        for (const auto& [name, run] : experiments)
            AddLabelledButton(*Field("m_Item"), *Field("m_Root"), name, run);
    }

    void OnEnable() override { Log::Info("OnEnable"); }
    void Start() override { Log::Info("Start"); }
    void OnDisable() override { Log::Info("OnDisable"); }
    void OnDestroy() override { Log::Info("OnDestroy"); }

private:
    static void Test_16() {
        Signal<> combined;
        for (const int number : {1, 2})
            combined.Add(Owner::None(), [number] { Log::Info(number); });
        combined.Emit();
    }

    void TourTweens() {
        constexpr float seconds = 0.5f;
        Node& node = image->GetNode();
        const Vec2 home = node.LocalPosition();
        const auto spiral = [&node, home](float turns) {
            node.SetLocalPosition(home + Vec2{std::cos(2 * Pi * turns), std::sin(2 * Pi * turns)} * (60 * turns));
        };
        const auto type = [this, line = std::string("typed text")](float letters) {
            text->SetText(line.substr(0, static_cast<size_t>(letters)));
        };
        tween::Sequence(node)
            .Append(tween::MoveLocal(node, home + Vec2{200, 0}, seconds).SetLoops(2, LoopType::Yoyo))
            .Append(tween::Spin(node, 360, seconds))
            .Append(tween::Scale(node, 1.5f, seconds).SetLoops(2, LoopType::Yoyo))
            .Append(tween::Tint(*image, {0, 0, 1, 1}, seconds))
            .Append(tween::Fade(*image, 0, seconds).SetLoops(2, LoopType::Yoyo))
            .Append(tween::Shake(node, seconds))
            .Append(tween::ShakeRotation(node, seconds))
            .Append(tween::FollowPath(node, {home + Vec2{-200, 60}, home + Vec2{200, 60}, home}, 2 * seconds,
                                      PathType::CatmullRom))
            .Append(tween::Value(node, 0, 2, 2 * seconds, spiral).SetLoops(2, LoopType::Yoyo))
            .Append(tween::Value(node, 0, 10, 2 * seconds, type));

        // At a speed, there and back, and held for a moment on the way.
        constexpr float unitsPerSecond = 200;
        constexpr Vec2 way{0, 120};
        Node& line = text->GetNode();
        const Tween patrol = tween::MoveLocal(line, line.LocalPosition() + way, way.Length() / unitsPerSecond)
                                 .SetEase(Ease::InOutQuad)
                                 .SetDelay(seconds)
                                 .SetLoops(6, LoopType::Yoyo);
        tween::Sequence(line).Wait(2 * seconds).Call([patrol] { patrol.Pause(); }).Wait(seconds).Call([patrol] {
            patrol.Resume();
        });
    }

    // Nothing pauses this one or turns it back, which would have names of their own.
    void TourCallbacks() {
        for (const char* name : {"StartTween", "OnPlay"})
            Debuger::Log(name);
        tween::Move(image->GetNode(), {}, 5).OnUpdate([this] { Debuger::Log(number++); }).OnComplete([] {
            for (const char* name : {"OnStepComplete", "OnComplete", "OnKill"})
                Debuger::Log(name);
        });
    }

    void TimeLookUps() const {
        constexpr int count = 1'000'000;
        const CustomTimer timer("Get", count);
        for (int round = 0; round < count; ++round) {
            [[maybe_unused]] const Test* volatile found = GetNode().Get<Test>();
        }
    }

    Image* image = nullptr;
    Label* text = nullptr;
    bool change = true;
    int number = 0;
};

} // namespace

void RegisterExperiments() {
    Templates::I().Register<Test>("Trials.Test");
}

} // namespace vistrel::trials
