#include "StoreTest.h"

namespace vistrel {
namespace {

double Number(BigNum amount) {
    return amount.TempValue() * std::pow(1000, amount.Unit());
}

double Price(const std::string& digits) {
    return Number(BigNum(digits));
}

// Plays the museum without videos, events, tasks, sets or staff. It sweeps up all coins, buys the cheapest stand next,
// and on the way every level that pays for itself before that purchase is due.
class MuseumEconomy : public StoreTest {
public:
    // What the guide gives: for the floor, the first table, two levels, and the frame.
    static constexpr int gifts[] = {20, 20, 120, 500};

    MuseumEconomy() { Boot(); }

    // Answers the minute in which it could pay for the floor. `exhibits` is how many of its stands it can fill.
    double PlayFloor(int id, size_t exhibits = 99) {
        const WebMuseumConfig& floor = *Config().GetWebMuseumConfig(id);
        SaveUpAndPay(Price(floor.cost));
        const double minute = seconds / 60;
        Wait(floor.time);
        OpenFloor(id);

        std::multimap<double, int> byPrice;
        for (const WebMuseumTableUnlockConfig& stand : Config().webMuseumTableUnlockConfig)
            if (StandID::FloorOf(stand.id) == id)
                byPrice.emplace(Price(stand.cost), stand.id);
        size_t filled = 0;
        for (const auto& [price, key] : byPrice) {
            SaveUpAndPay(price);
            Config().GetStand(key)->unlock = true;
            if (filled++ < exhibits) {
                Config().GetStand(key)->isPlace = true;
                earning.push_back(key);
            }
        }
        EXPECT_TRUE(Config().CheckMuseumFloorTableState(id));
        return minute;
    }

    bool buysLevels = true;

private:
    static double Income() { return Number(Config().GetALLFloorProduce().profitSp); }

    static double LevelPrice(int key) {
        return Price(Config().GetWebMuseumBasicOutputConfig(key, Config().GetStand(key)->level)->upConsumption);
    }

    // In seconds. It is kept until the stand rises: its neighbours change it only a little.
    double PaybackOf(int key) {
        if (const auto known = paybacks.find(key); known != paybacks.end())
            return known->second;
        int& level = Config().GetStand(key)->level;
        if (!Config().GetWebMuseumBasicOutputConfig(key, level + 1))
            return paybacks[key] = INFINITY;
        const auto income = [&] { return Number(Config().GetFloorProducePeopleByID(StandID::FloorOf(key)).profitSp); };
        ++level;
        const double higher = income();
        --level;
        return paybacks[key] = LevelPrice(key) / (higher - income());
    }

    void SaveUpAndPay(double price) {
        while (buysLevels && !earning.empty()) {
            const int best = std::ranges::min(earning, {}, [&](int key) { return PaybackOf(key); });
            if (PaybackOf(best) >= (price - coins) / Income())
                break;
            Pay(LevelPrice(best));
            ++Config().GetStand(best)->level;
            paybacks.erase(best);
        }
        Pay(price);
    }

    void Pay(double price) {
        if (coins < price)
            Wait((price - coins) / Income());
        coins -= price;
    }

    void Wait(double span) {
        seconds += span;
        coins += span * Income();
    }

    double seconds = 0;
    double coins = gifts[0] + gifts[1] + gifts[2] + gifts[3];
    std::vector<int> earning;
    std::map<int, double> paybacks;
};

TEST_F(MuseumEconomy, TheGuidesGiftsPayForWhatItAsks) {
    const auto levelPrice = [](int level) {
        return Price(Config().GetWebMuseumBasicOutputConfig(1101, level)->upConsumption);
    };
    EXPECT_LE(Price(Config().GetWebMuseumConfig(1)->cost), gifts[0]);
    EXPECT_LE(Price(Config().GetWebMuseumTableUnlockConfig(1101)->cost), gifts[1]);
    EXPECT_LE(levelPrice(1) + levelPrice(2), gifts[2]);
    EXPECT_LE(Price(Config().GetWebMuseumTableUnlockConfig(1201)->cost), gifts[3]);
}

TEST_F(MuseumEconomy, TheSecondFloorTakesAQuarterOfAnHourAndEachFurtherOneLonger) {
    double before = PlayFloor(1);
    double lastSpan = 0;
    for (int floor = 2; Config().GetWebMuseumConfig(floor); ++floor) {
        const double minute = PlayFloor(floor);
        std::printf("floor %d after %.1f minutes\n", floor, minute);
        const double span = minute - std::exchange(before, minute);
        if (floor == 2)
            EXPECT_NEAR(span, 15, 2);
        else
            EXPECT_TRUE(span > lastSpan && span < 3 * lastSpan) << floor;
        lastSpan = span;
    }
}

TEST_F(MuseumEconomy, OneCurioAndOnePaintingGetThereToo) {
    PlayFloor(1, 2);
    EXPECT_LT(PlayFloor(2), 40);
}

TEST_F(MuseumEconomy, WithoutLevelsItTakesFarLonger) {
    buysLevels = false;
    PlayFloor(1);
    EXPECT_GT(PlayFloor(2), 40);
}

} // namespace
} // namespace vistrel
