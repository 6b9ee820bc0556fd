#include "sound/Reverb.h"

#include <array>

namespace vistrel::tools {
namespace {

// In samples. Primes, so that no two echoes keep falling together.
constexpr std::array<std::size_t, 8> WallDistances = {1051, 1289, 1499, 1777, 2063, 2357, 2689, 3011};
constexpr std::array<std::size_t, 4> DiffuserLengths = {113, 193, 337, 521};
constexpr double Diffusion = 0.62;
constexpr double WallHertz = 5000;      // The walls swallow what is above this.
constexpr double LowestEchoHertz = 220; // Bass in the echo would only be mud.
constexpr double TailMargin = 1.3;

// Gives back what was put in a fixed number of samples ago.
class DelayLine {
public:
    explicit DelayLine(std::size_t length) : samples(length) {}

    double Oldest() const { return samples[position]; }

    void Push(double sample) {
        samples[position] = sample;
        if (++position == samples.size())
            position = 0;
    }

private:
    std::vector<double> samples;
    std::size_t position = 0;
};

// A feedback delay network: each path from wall to wall feeds all the others, so echoes grow ever denser.
class ReverbRoom {
public:
    explicit ReverbRoom(double seconds) {
        for (const std::size_t length : DiffuserLengths)
            diffusers.emplace_back(length);
        for (const std::size_t length : WallDistances) {
            const double loss = DecibelsToGain(-60 * static_cast<double>(length) / (seconds * SoundSampleRate));
            paths.push_back({DelayLine(length), OnePoleFilter(WallHertz), loss});
        }
    }

    StereoFrame Echo(double input) {
        const double share = Diffuse(bassCut.HighPass(input)) / std::sqrt(WallDistances.size());
        std::array<double, WallDistances.size()> arrived{};
        double sum = 0;
        for (std::size_t index = 0; index < arrived.size(); ++index) {
            Path& path = paths[index];
            arrived[index] = path.wall.LowPass(path.delay.Oldest()) * path.loss;
            sum += arrived[index];
        }
        // A Householder reflection mixes the paths and neither adds energy nor takes any.
        for (std::size_t index = 0; index < arrived.size(); ++index)
            paths[(index + 1) % paths.size()].delay.Push(share + arrived[index] - 2 * sum / arrived.size());
        return {static_cast<float>(arrived[0] - arrived[3] + arrived[4] - arrived[7]),
                static_cast<float>(arrived[1] - arrived[2] + arrived[5] - arrived[6])};
    }

private:
    struct Path {
        DelayLine delay;
        OnePoleFilter wall;
        double loss;
    };

    // All-pass filters smear an attack in time, so that its first echoes are not heard one by one.
    double Diffuse(double sample) {
        for (DelayLine& diffuser : diffusers) {
            const double delayed = diffuser.Oldest();
            const double fed = sample + Diffusion * delayed;
            diffuser.Push(fed);
            sample = delayed - Diffusion * fed;
        }
        return sample;
    }

    OnePoleFilter bassCut{LowestEchoHertz};
    std::vector<DelayLine> diffusers;
    std::vector<Path> paths;
};

} // namespace

void AddReverb(StereoSignal& signal, double mix, double seconds) {
    signal.resize(signal.size() + SampleCount(seconds * TailMargin));
    ReverbRoom room(seconds);
    for (StereoFrame& frame : signal) {
        const StereoFrame echo = room.Echo((frame.left + frame.right) / 2);
        frame.left += static_cast<float>(mix * echo.left);
        frame.right += static_cast<float>(mix * echo.right);
    }
}

} // namespace vistrel::tools
