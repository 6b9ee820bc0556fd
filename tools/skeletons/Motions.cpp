/*
 * Turns a script of animations into lists of keys for the player. Read collects them in `motions`
 * by name, calling itself through Use for a shared script, and Write then puts them out with part
 * names replaced by indices. Scripts are read from top to bottom: "like" sees only what stands
 * above it, and a later line for the same part and channel replaces the earlier one. A Fit goes
 * along with the reading and adapts shared movements to the figure.
 */
#include "skeletons/Motions.h"

#include "picture/Geometry.h"

#include <map>

namespace vistrel::tools {
namespace {

// Numbered as the player knows them.
enum Channel { X, Y, Turn, ScaleX, ScaleY, Alpha };
// Write puts these out as the numbers 0 to 2, so their order matters as much as that of the
// channels.
enum Between { Smooth, Straight, Jump };

struct Keys {
    std::vector<Point> points; // share of the pass, and value
    Between between = Smooth;
    // A share of the pass, added to the points only in WritePoints, so that a part that moves like
    // another can add its own delay to the copied one.
    double late = 0;
};

struct Motion {
    double seconds = 0;
    bool loops = false;
    // By part name rather than index, since a shared script may move parts that this figure lacks.
    // One part can have a line for each verb, as their channels differ.
    std::map<std::pair<std::string, Channel>, Keys> keys;
};

// How a shared script fits the figure that uses it.
struct Fit {
    double scale = 1;
    // Either 1 or -1; -1 swaps left and right, which reverses x and the sense of turns.
    double side = 1;
    bool isShared = false;
};

class MotionReader {
public:
    MotionReader(const std::vector<std::string>& partNames, const std::filesystem::path& shared)
        : partNames(partNames), shared(shared) {}

    void Read(std::span<const Sentence> script, const Fit& fit) {
        for (const Sentence& sentence : script) {
            Words words(sentence);
            // Within a shared script "use" is not taken and so meets the demand for "animation"
            // below. Shared scripts therefore cannot use one another, nor themselves.
            if (!fit.isShared && words.Take("use")) {
                Use(words);
                continue;
            }
            words.Expect("animation");
            Motion& motion = Declare(words);
            for (const Sentence& line : sentence.below)
                ReadKeys(Words(line), motion, fit);
        }
    }

    Json Write() const {
        // An array from the start, so that a script without animations still gives a list.
        Json list = Json::Array{};
        for (const auto& [name, motion] : motions) {
            Json keyList = Json::Array{};
            // Keys for parts that the figure lacks are dropped here. Only shared scripts can bring
            // them in, as ReadKeys refuses them elsewhere.
            for (const auto& [target, keys] : motion.keys)
                if (const int part = IndexOf(target.first); part >= 0)
                    keyList.Push(Json::Object({{"part", part},
                                               {"channel", static_cast<int>(target.second)},
                                               {"between", static_cast<int>(keys.between)},
                                               {"points", WritePoints(keys, motion.loops)}}));
            list.Push(Json::Object(
                {{"name", name}, {"seconds", motion.seconds}, {"times", motion.loops ? 0 : 1}, {"keys", keyList}}));
        }
        return list;
    }

private:
    int IndexOf(const std::string& part) const {
        const auto found = std::ranges::find(partNames, part);
        return found == partNames.end() ? -1 : static_cast<int>(found - partNames.begin());
    }

    void Use(Words& words) {
        const std::filesystem::path file = shared / (words.Word("the name of a shared script") + ".skeleton");
        Fit fit{.isShared = true};
        if (words.Take("scaled"))
            fit.scale = words.Number();
        if (words.Take("mirrored"))
            fit.side = -1;
        words.ExpectEnd();
        if (!std::filesystem::exists(file))
            throw words.Error("there is no " + file.string());
        // The animations land in the same `motions` as the figure's own, so lines below the "use"
        // can add to them or copy them.
        Read(ReadSentences(file), fit);
    }

    // An animation that is named again is added to.
    Motion& Declare(Words& words) {
        Motion& motion = motions[words.Word("a name")];
        if (words.Take("like")) {
            const auto model = motions.find(words.Word("an animation"));
            if (model == motions.end())
                throw words.Error("there is no such animation above");
            // Takes over length, looping and all keys, in place of whatever this animation had.
            motion = model->second;
        }
        // A new animation has 0 seconds and must be given a length; one that is copied or named
        // again may leave it out. If a length is given, looping is decided afresh, so without
        // "looped" a loop becomes a single pass.
        if (words.IsAtNumber() || motion.seconds == 0) {
            motion.seconds = words.Seconds();
            motion.loops = words.Take("looped");
        }
        words.ExpectEnd();
        return motion;
    }

    void ReadKeys(Words words, Motion& motion, const Fit& fit) {
        const std::string part = words.Word("a part");
        if (!fit.isShared && IndexOf(part) < 0)
            throw words.Error("the drawing has no part \"" + part + "\"");

        std::map<Channel, Keys> channels;
        if (words.Take("like")) {
            const std::string model = words.Word("a part");
            // The copied keys bring their curve and their delay with them.
            for (const auto& [target, keys] : motion.keys)
                if (target.first == model)
                    channels[target.second] = keys;
            if (channels.empty())
                throw words.Error("\"" + model + "\" does not move above this line");
        } else {
            channels = ReadValues(words, motion.loops, fit);
        }

        // Without "late" this is 0; it is empty only when the word stands there without a share.
        const auto late = words.Take("late") ? words.TakeShare() : 0.0;
        if (!late || *late < 0 || *late > 1)
            throw words.Error("\"late\" takes a share from 0% to 100%");
        for (auto& [channel, keys] : channels) {
            // Delays add up and wrap within one pass: 70% on top of a copied 50% gives 20%.
            // WritePoints relies on a delay below 1.
            keys.late = std::fmod(keys.late + *late, 1);
            motion.keys[{part, channel}] = keys;
        }
        words.ExpectEnd();
    }

    // Sources have y downward and clockwise angles, as the drawing does; the player has neither.
    static std::map<Channel, double> ReadValue(Words& words, const std::string& verb, const Fit& fit) {
        // The fit touches only turns and moves. With scale 2 and mirrored, "move 10 5" becomes x
        // -20 and y -10, and "turn 30", otherwise -30, stays 30.
        const double first = words.Number();
        if (verb == "turn")
            return {{Turn, -first * fit.side}};
        if (verb == "move")
            return {{X, first * fit.scale * fit.side}, {Y, -words.Number() * fit.scale}};
        // A single number scales both ways alike.
        if (verb == "scale")
            return {{ScaleX, first}, {ScaleY, words.IsAtNumber() ? words.Number() : first}};
        if (verb == "fade")
            return {{Alpha, first}};
        throw words.Error("a part can turn, move, scale or fade, or be like another");
    }

    static std::map<Channel, Keys> ReadValues(Words& words, bool loops, const Fit& fit) {
        const std::string verb = words.Word("turn, move, scale, fade or like");
        std::vector<std::map<Channel, double>> values;
        std::vector<double> shares;
        do {
            if (const auto share = words.TakeShare()) {
                words.Expect(":");
                shares.push_back(*share);
            }
            values.push_back(ReadValue(words, verb, fit));
        } while (words.Take(","));

        // Keys without times are spread evenly. In a loop the first key comes round again at 100%,
        // so four values stand at 0, 0.25, 0.5 and 0.75; in a single pass they reach from 0 to 1
        // in thirds. The lower bound of 1 keeps a lone value from dividing by zero.
        if (shares.empty())
            for (size_t index = 0; index < values.size(); ++index)
                shares.push_back(1.0 * index / std::max<size_t>(values.size() - !loops, 1));
        // Unequal sizes mean that only some keys had a time. Equal neighbours are refused as well,
        // so times rise strictly.
        if (shares.size() != values.size() || shares.front() < 0 || shares.back() > 1 ||
            std::ranges::adjacent_find(shares, std::greater_equal{}) != shares.end())
            throw words.Error("give every key a time or none, rising from 0% to 100%");

        const Between between = words.Take("straight") ? Straight : words.Take("jump") ? Jump : Smooth;
        std::map<Channel, Keys> channels;
        for (size_t index = 0; index < values.size(); ++index)
            for (const auto& [channel, value] : values[index]) {
                channels[channel].points.push_back({shares[index], value});
                channels[channel].between = between;
            }
        return channels;
    }

    // A loop gets the keys of the passes before and after it, so that it joins up smoothly wherever it begins. A single
    // pass gets a rest on either side, so that it starts and ends gently.
    static Json WritePoints(const Keys& keys, bool loops) {
        constexpr double Instant = 1e-4;
        std::vector<Point> points;
        if (loops) {
            // Three passes before are needed for late keys: a lone key at 100% that is 90% late
            // falls at -1.1, -0.1 and 0.9, and only the first two lie before the start.
            for (const int pass : {-3, -2, -1, 0, 1, 2})
                for (const Point key : keys.points) {
                    const double share = key.x + keys.late + pass;
                    // Keys at both 0% and 100% are a leap, as of a wheel from 360 to 0.
                    points.push_back({points.empty() ? share : std::max(share, points.back().x + Instant), key.y});
                }
            // Leaves two points at or before 0 and, with the loop below, two at or after 1. A lone
            // key at 0% gives -3 to 2 and is trimmed to -1, 0, 1, 2.
            while (points[2].x <= 0)
                points.erase(points.begin());
            while (points[points.size() - 3].x >= 1)
                points.pop_back();
        } else {
            // Values 5 and 9 at 0% and 100% become (-1, 5), (0, 5), (1, 9), (3, 9). With its delay
            // a key stays below 2, so the rest at 3 is always the last point.
            points.push_back({-1, keys.points.front().y});
            for (const Point key : keys.points)
                points.push_back({key.x + keys.late, key.y});
            points.push_back({3, keys.points.back().y});
        }
        Json list;
        for (const Point point : points)
            list.Push(Json::Array{static_cast<float>(point.x), static_cast<float>(point.y)});
        return list;
    }

    const std::vector<std::string>& partNames;
    const std::filesystem::path& shared;
    std::map<std::string, Motion> motions;
};

} // namespace

Json ReadMotions(std::span<const Sentence> script, const std::vector<std::string>& partNames,
                 const std::filesystem::path& shared) {
    MotionReader reader(partNames, shared);
    // The default Fit marks the script as the figure's own: unscaled, unmirrored, and held to the
    // parts that the drawing has.
    reader.Read(script, {});
    return reader.Write();
}

} // namespace vistrel::tools
