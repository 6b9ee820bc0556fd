/*
 * Looks up the clips and rooms that a sentence names, and turns points of the drawing into
 * positions of the format. Clip and Room take a word and throw if it names nothing, while Find
 * returns null.
 */
#include "scenes/Scene.h"

namespace vistrel::tools {

// As clips is a deque, the pointer stays valid when more clips are added at its end.
SceneClip* Scene::Find(const std::string& name) {
    const auto found = std::ranges::find(clips, name, &SceneClip::name);
    return found == clips.end() ? nullptr : &*found;
}

SceneClip& Scene::Clip(Words& words) {
    const std::string name = words.Word("the name of a clip");
    // Outside a rule there is no current clip, and "it" is looked up like any other name.
    if (it && name == "it")
        return *it;
    if (SceneClip* clip = Find(name))
        return *clip;
    throw words.Error("\"" + name + "\" is neither a counter nor the id of something drawn");
}

std::vector<SceneClip*> Scene::Clips(Words& words) {
    std::vector<SceneClip*> list{&Clip(words)};
    while (words.Take(","))
        list.push_back(&Clip(words));
    return list;
}

int Scene::Room(Words& words) const {
    const std::string name = words.Word("the name of a room");
    const auto found = std::ranges::find(rooms, name, &SceneRoom::name);
    if (found == rooms.end())
        throw words.Error("\"" + name + "\" is not one of the rooms");
    return static_cast<int>(found - rooms.begin());
}

// With the middle at (100, 200), the point (130, 180) becomes (30, 20).
Point Scene::PositionOf(const SceneClip& clip, Point point) const {
    const Point middle = (clip.parent ? clip.parent->box : bounds).Centre();
    return {point.x - middle.x, middle.y - point.y};
}

// Gives x and y by turns in one list. Without places the result stays null.
Json Scene::WayPoints(const SceneClip& clip, const std::vector<Point>& places) const {
    const Point origin = clip.parent ? clip.parent->pivot : bounds.Centre();
    Json numbers;
    for (const Point place : places)
        numbers.Push(place.x - origin.x).Push(origin.y - place.y);
    return numbers;
}

} // namespace vistrel::tools
