// A server or a disk that is broken for one start must not leave a broken client. Each number is a damage of its own:
// to what the services answer, to the player's state on its way, or to the files that the client has stored.
//
//   ZENDRIK_DAMAGES=1000 runs the long form, ZENDRIK_DAMAGES=17-17 the one with that number.
#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <functional>
#include <nlohmann/json.hpp>
#include <random>
#include <thread>

#include "LocalGame/GameConfiguration.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/FirstLaunch/CustomizeScreen.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {
namespace {

using Framework::IValue;
using Framework::ValueKind;
using LocalServer::HttpAnswer;
using LocalServer::HttpRequest;

class Luck {
 public:
  explicit Luck(unsigned seed) : _random(seed) {}

  std::size_t Below(std::size_t end) { return end == 0 ? 0 : _random() % end; }
  bool OneIn(std::size_t count) { return Below(count) == 0; }
  template <class T>
  T Of(std::initializer_list<T> choices) {
    return choices.begin()[Below(choices.size())];
  }

 private:
  std::mt19937 _random;
};

void DamageBytes(std::string& bytes, Luck& luck) {
  switch (luck.Below(7)) {
    case 0:
      return bytes.clear();
    case 1:
      return bytes.resize(luck.Below(bytes.size()));
    case 2:
      return void(bytes.assign(bytes.size(), '\0'));
    case 3:
      return void(bytes.append(bytes));
    case 4:
      if (const std::size_t at = luck.Below(bytes.size()); !bytes.empty()) bytes.erase(at, 1 + luck.Below(8));
      return;
    default:
      for (std::size_t i = 1 + luck.Below(4); i > 0 && !bytes.empty(); --i) {
        bytes[luck.Below(bytes.size())] =
            static_cast<char>(luck.OneIn(2) ? luck.Below(256) : luck.Of<std::size_t>({0, 0x7F, 0xFF}));
      }
  }
}

// Some node of a tree is another one.
class TreeDamage {
 public:
  TreeDamage(const IValue& root, Luck& luck) : _root(root), _luck(luck) {}

  IValue Make() { return Change(_root); }

 private:
  using Pairs = std::vector<std::pair<IValue, IValue>>;

  const IValue& AnyNode() {
    const IValue* node = &_root;
    while (Size(*node) > 0 && !_luck.OneIn(8)) node = &Item(*node, _luck.Below(Size(*node)));
    return *node;
  }
  static std::size_t Size(const IValue& node) {
    return node.Kind() == ValueKind::List || node.IsDictionary() ? node.Count() : 0;
  }
  static const IValue& Item(const IValue& node, std::size_t index) {
    if (node.Kind() == ValueKind::List) return node.AsList()[index];
    auto pair = node.AsMap().begin();
    for (; index > 0; --index) ++pair;
    return (*pair).Value;
  }

  IValue Change(const IValue& node) {
    const std::size_t size = Size(node);
    if (size == 0 || _luck.OneIn(12)) return Another(node);
    std::size_t changed = _luck.Below(size);
    if (node.Kind() == ValueKind::List) {
      std::vector<IValue> items(node.AsList().begin(), node.AsList().end());
      items[changed] = Change(items[changed]);
      return Framework::ListValue(std::move(items));
    }
    Pairs pairs = PairsOf(node);
    // The board is where most can go wrong.
    for (const char* const name : {"session", "graph", "tiles"}) {
      const auto board = std::ranges::find(pairs, Framework::StringValue(name), &Pairs::value_type::first);
      if (board != pairs.end() && _luck.OneIn(2)) changed = static_cast<std::size_t>(board - pairs.begin());
    }
    pairs[changed].second = Change(pairs[changed].second);
    return Framework::MapValue(std::move(pairs));
  }

  static Pairs PairsOf(const IValue& node) {
    Pairs pairs;
    for (const auto& [key, value] : node.AsMap()) pairs.emplace_back(key, value);
    return pairs;
  }

  IValue Another(const IValue& node) {
    if (const std::size_t size = Size(node); size > 0 && _luck.OneIn(2)) {
      if (node.Kind() == ValueKind::List) {
        std::vector<IValue> items(node.AsList().begin(), node.AsList().end());
        if (_luck.OneIn(2)) {
          items.erase(items.begin() + static_cast<std::ptrdiff_t>(_luck.Below(size)));
        } else {
          items.insert(items.end(), 1 + _luck.Below(1000), items[_luck.Below(size)]);
        }
        return Framework::ListValue(std::move(items));
      }
      Pairs pairs = PairsOf(node);
      const std::size_t at = _luck.Below(size);
      if (_luck.OneIn(2)) {
        pairs.erase(pairs.begin() + static_cast<std::ptrdiff_t>(at));
      } else {
        std::swap(pairs[at].second, pairs[_luck.Below(size)].second);
      }
      return Framework::MapValue(std::move(pairs));
    }
    if (_luck.OneIn(6)) return _luck.OneIn(2) ? Framework::NullValue() : AnyNode();
    if (node.Kind() == ValueKind::String && !_luck.OneIn(6)) {
      // Mostly something that is known elsewhere.
      for (int tries = 0; tries < 50; ++tries) {
        if (const IValue& other = AnyNode(); other.Kind() == ValueKind::String && !(other == node)) return other;
      }
      return Framework::StringValue(std::string(_luck.Of<std::size_t>({0, 1, 70'000}), _luck.Of({'x', '\0', '\xFF'})));
    }
    if (std::int64_t number; node.TryAsLong(number) && _luck.OneIn(3))
      return Framework::LongValue(number + _luck.Of({-7, -1, 1, 2, 100}));
    return Framework::LongValue(
        _luck.Of<std::int64_t>({0, -1, 1, 3, 1000, 1'000'000, 2'147'483'647, -2'147'483'648,
                                std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int64_t>::min()}));
  }

  const IValue& _root;
  Luck& _luck;
};

IValue DamageTree(IValue value, Luck& luck) {
  for (std::size_t i = 1 + luck.Below(3); i > 0; --i) value = TreeDamage(value, luck).Make();
  return value;
}

void DamageJson(std::string& text, Luck& luck) {
  nlohmann::json document = nlohmann::json::parse(text, nullptr, false);
  std::vector<nlohmann::json*> nodes{&document};
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    if (!nodes[i]->is_structured()) continue;
    for (nlohmann::json& child : *nodes[i]) nodes.push_back(&child);
  }
  nlohmann::json& node = *nodes[luck.Below(nodes.size())];
  switch (luck.Below(4)) {
    case 0:
      node = nullptr;
      break;
    case 1:
      node = luck.Of({0LL, -1LL, 1LL, 65'536LL, 2'147'483'648LL, std::numeric_limits<long long>::min()});
      break;
    case 2:
      node = std::string(luck.Of<std::size_t>({0, 1, 60'000}), luck.Of({'x', ' ', '\1'}));
      break;
    default:
      node = nlohmann::json::array({nlohmann::json::object()});
  }
  text = document.dump();
}

// Damage that no checksum tells of.
void DamageConfiguration(std::string& file, Luck& luck) {
  if (luck.OneIn(20)) {
    const Framework::Bytes zeros =
        Framework::CompressGZip(Framework::Bytes(luck.Of<std::size_t>({1, 100'000, 300'000'000})));
    return void(file.assign(zeros.begin(), zeros.end()));
  }
  Framework::GZipSource source({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()});
  std::string content(16 << 20, '\0');
  try {
    content.resize(source.Read({reinterpret_cast<std::uint8_t*>(content.data()), content.size()}));
  } catch (const Framework::FormatError&) {
    content.resize(1000);  // it has been damaged before
  }
  DamageBytes(content, luck);
  const Framework::Bytes packed =
      Framework::CompressGZip({reinterpret_cast<const std::uint8_t*>(content.data()), content.size()});
  file.assign(packed.begin(), packed.end());
}

// Ends the program when one frame keeps it busy for too long, or it takes too much memory.
class Watchman {
 public:
  Watchman() : _thread([this] { Watch(); }) { Current = this; }
  ~Watchman() {
    Current = nullptr;
    _isEnding = true;
    _thread.join();
  }

  void FrameBegins() { _begun = SecondsBusy(); }
  static inline Watchman* Current = nullptr;
  int Number = 0;

 private:
#if defined(__SANITIZE_ADDRESS__) || __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
  static constexpr int Slower = 8;
#else
  static constexpr int Slower = 1;
#endif

  static double SecondsBusy() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  }

  void Watch() {
    while (!_isEnding) {
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      if (SecondsBusy() - _begun > 10 * Slower) End("hangs");
      std::size_t pages = 0, resident = 0;
      std::ifstream("/proc/self/statm") >> pages >> resident;
      if (resident * static_cast<std::size_t>(sysconf(_SC_PAGESIZE)) > (std::size_t{1} << 30) * Slower)
        End("takes more than 1 GB");
    }
  }
  [[noreturn]] void End(const char* what) {
    std::fprintf(stderr, "The client %s by damage %d.\n", what, Number);
    std::abort();
  }

  std::atomic<bool> _isEnding = false;
  std::atomic<double> _begun = SecondsBusy();
  std::thread _thread;
};

// A game of its own for each number.
class DamagedGame : private Engine::TemporaryFolder, public SteppedGame {
 public:
  explicit DamagedGame(int number)
      : SteppedGame(static_cast<const TemporaryFolder&>(*this)), _luck(static_cast<unsigned>(number)) {
    Player.ExpectsErrors = true;
    StartAt = _luck.OneIn(3) ? "board" : "everything";
    StaticOptions::ServicesUrl = _http.Url();
    Play.AlsoServe = [this] {
      Watchman::Current->FrameBegins();
      _http.Serve();
      _game.Serve();
    };
  }

  void Suffer() {
    const bool isNew = _luck.OneIn(4);
    if (!isNew) {
      Start();
      Quit();
    }
    Choose(isNew);
    Player.Errors.clear();
    Launch();
    EXPECT_TRUE(GoesOnUntil([this] { return IsPlaying() || IsTold(); }, 120))
        << "The player is told nothing. " << Player.WhatHolds() << '\n'
        << testing::PrintToString(Player.Errors);
    // With what has arrived, the first things happen.
    Player.Frames(60);
    if (Engine::Object* const dice = Engine::Player::Shown("DiceButton"); dice && Engine::Player::CanBePressed(*dice)) {
      Player.Click("DiceButton");
      Player.Frames(200);
    }
    const bool wasTold = IsTold();
    const std::string said = wasTold ? Player.TextOf(Told()) : "";
    const std::size_t errors = Player.Errors.size();

    _isBroken = false;
    // What neither a checksum nor the player's state tells of is mended by the next version alone.
    const bool isNoticed = std::ranges::any_of(
        Player.Errors, [](const std::string& error) { return error.find("state can't be read") != error.npos; });
    if (_isWellPacked && !isNoticed) std::filesystem::remove(DataFolder / "Files/CachedMetadataVersion");
    if (wasTold && _luck.OneIn(2)) {
      const std::string told = Told();
      if (told != "LateHint") Player.Click(told == "UniversalConfirmPopup" ? "OkButton" : "ConfirmButton");
      if (!Application->Frames().HasToQuit()) {
        // What the client has believed, such as a wrong address, it keeps until its next start.
        EXPECT_TRUE(GoesOnUntil([this] { return IsPlaying(); }, 120) || (told == "LateHint" && _isMisled))
            << "The game does not go on";
      }
    }
    Quit();
    Player.Errors.clear();
    Start();
    Player.Frames(60);
    EXPECT_FALSE(IsTold()) << Player.TextOf(Told());
    if (std::getenv("ZENDRIK_DAMAGES")) {
      fmt::print("{}: {} {}, {} times, {} errors; {}\n", Watchman::Current->Number, _path + _message, _file, _hits,
                 errors, said);
    }
  }

 private:
  void Choose(bool isNew) {
    static constexpr const char* Paths[] = {"/config.json", "/configuration", "/guest", "/game", "/binding", "/"};
    _isOnce = _luck.OneIn(3);
    _isBroken = true;
    switch (_luck.Below(isNew ? 8 : 10)) {
      case 0:
      case 1:
      case 2:
      case 3:
        _path = Paths[_luck.Below(std::size(Paths))];
        if (_path == "/configuration") std::filesystem::remove(DataFolder / "Files/CachedMetadataVersion");
        break;
      case 4:
        _message = _luck.Of({"connection_init_request", "pushes"});
        break;
      case 5:
      case 6:
      case 7:
        _message = "get_user_data_request";
        break;
      default:
        DamageFiles();
    }
  }

  void DamageFiles() {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(DataFolder)) {
      if (entry.is_regular_file()) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    for (std::size_t i = 1 + _luck.Below(3); i > 0; --i) {
      const std::filesystem::path& file = files[_luck.Below(files.size())];
      _file += " " + file.filename().string();
      std::string content = Engine::ReadWholeFile(file);
      if (file.filename() == "CachedMetadata.bin" && _luck.OneIn(2)) {
        DamageConfiguration(content, _luck);
        _isWellPacked = true;
      } else if (content.starts_with('{') && _luck.OneIn(2)) {
        DamageJson(content, _luck);
      } else if (_luck.OneIn(8)) {
        content.assign(60'000, 'x');
      } else {
        DamageBytes(content, _luck);
      }
      std::ofstream(file, std::ios::binary) << content;
      ++_hits;
    }
  }

  bool Strikes(std::string_view name, const std::string& chosen) {
    const bool strikes = _isBroken && !chosen.empty() && name.starts_with(chosen) && !(_isOnce && _hits > 0);
    _hits += strikes;
    return strikes;
  }

  HttpAnswer Answer(const HttpRequest& request) {
    std::optional<HttpAnswer> found = _web.Handle(request);
    if (!found) found = Play.Services.Room.Handle(request);
    HttpAnswer answer = found ? std::move(*found) : Play.Services.Accounts.Handle(request);
    if (request.Path == "/game" && answer.Status == 200) {
      nlohmann::json grant = nlohmann::json::parse(answer.Body);
      _game.Grant(grant.at("uid"), grant.at("token"));
      grant["port"] = _game.Port();
      answer.Body = grant.dump();
    }
    const bool strikes = Strikes(request.Path, _path);
    if (strikes) DamageAnswer(request, answer);
    if (request.Path == "/config.json" || request.Path == "/game") _isMisled = strikes && answer.Status == 200;
    return answer;
  }

  void DamageAnswer(const HttpRequest& request, HttpAnswer& answer) {
    if (_luck.OneIn(4)) {
      answer.Status = _luck.Of({0, 204, 302, 400, 404, 414, 429, 500, 503});
      if (answer.Status == 0) answer = {200, "<html>Sign in to this network</html>"};
    } else if (request.Path.starts_with("/configuration") && !_luck.OneIn(4)) {
      DamageConfiguration(answer.Body, _luck);
      _isWellPacked = true;
    } else if (answer.Body.starts_with('{') && !_luck.OneIn(4)) {
      DamageJson(answer.Body, _luck);
    } else {
      DamageBytes(answer.Body, _luck);
    }
  }

  Framework::Reply Reply(const std::string& uid, const std::string& type, Framework::BinaryReadStream& fields) {
    const Framework::Reply reply = Play.Services.Room.Handle(uid, type, fields);
    if (!Strikes(type, _message)) return reply;
    if (_luck.OneIn(20)) {
      return Framework::Left(Framework::StringValue(
          _luck.Of({"error", "duplicate", "destination_error", "other_configuration", "not_stored", ""})));
    }
    return reply.IsLeft() ? reply : Framework::Right(DamageTree(reply.AsRight(), _luck));
  }

  void Push(const std::string& uid, const Framework::Bytes& payload) {
    std::string bytes(payload.begin(), payload.end());
    if (Strikes("pushes", _message)) DamageBytes(bytes, _luck);
    _game.Push(uid, {bytes.begin(), bytes.end()});
  }

  bool IsPlaying() {
    return SessionScope() && !Get<LoadingScreenViewModel>().HasTemplateInstance() &&
           !Get<LoadingScreenViewModel>().IsShowed() &&
           (Get<GameLoadingStateProvider>().GameLoadingState.Value() == GameLoadStateType::GameReady ||
            Get<CustomizeScreenViewModel>().IsShown());
  }
  // What says that something is wrong.
  static const char* Told() {
    for (const char* name :
         {"exception_dialog/Root", "UniversalConfirmPopup", "reconnection_dialog/Root", "LateHint"}) {
      if (Engine::Player::Shown(name)) return name;
    }
    return nullptr;
  }
  static bool IsTold() { return Told() != nullptr; }

  bool GoesOnUntil(const std::function<bool()>& condition, double seconds) {
    for (int frames = Player.FramesOf(seconds); frames > 0; --frames) {
      if (condition()) return true;
      Player.Frames(1);
    }
    return false;
  }

  Luck _luck;
  bool _isBroken = false, _isOnce = false, _isWellPacked = false;
  bool _isMisled = false;  // about where the services are, or the game server
  std::string _path, _message, _file;
  int _hits = 0;

  LocalServer::GameServer _game{std::bind_front(&DamagedGame::Reply, this), Framework::AddressFamily::IPv4};
  LocalServer::HttpServer _http{std::bind_front(&DamagedGame::Answer, this)};
  const Engine::Files _files{DataFolder.parent_path() / "Web"};
  const LocalServer::WebService _web{_files, _http, LocalGame::ConfigurationFile()};
  const Framework::Subscription _pushes = Play.Services.Room.Pushed.Listen(Framework::On<&DamagedGame::Push>(this));
  const Framework::Subscription _disconnections =
      _game.Disconnected.Listen(Framework::On<&LocalServer::UserRoom::OnDisconnected>(&Play.Services.Room));
};

constexpr int Cases = 16;

class Damage : public testing::TestWithParam<int> {};

TEST_P(Damage, LeavesAClientThatASoundStartBringsToTheBoard) {
  int first = 1, last = Cases;
  if (const char* const text = std::getenv("ZENDRIK_DAMAGES")) {
    last = std::atoi(text);
    if (const char* const dash = std::strchr(text, '-')) first = std::exchange(last, std::atoi(dash + 1));
  }
  Watchman watchman;
  for (int number = first; number <= last; ++number) {
    if (number % Cases != GetParam()) continue;
    SCOPED_TRACE(number);
    watchman.Number = number;
    try {
      DamagedGame(number).Suffer();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what();
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Numbers, Damage, testing::Range(0, Cases));

}  // namespace
}  // namespace Zendrik::Game
