#pragma once

namespace vistrel::challenge {

void RegisterChallenge();

} // namespace vistrel::challenge
