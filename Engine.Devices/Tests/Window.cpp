/*
 * Runs the application's window on a private X server and treats it as a person would, with mouse,
 * keys and the close button. Desktop starts the server, sends input through xdotool and reads
 * pixels back from the window. It sets DISPLAY, so it must exist before the Window and outlive it,
 * which the order of the locals ensures. The server and xdotool are other processes, so the tests
 * mostly wait for the effect of an input before they go on.
 */
#include "Engine.Devices/Window/Window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>

#include "Engine/Application/Application.h"
#include "Engine/Application/Screen.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Button.h"
#include "Engine/Play/Player.h"
#include "Engine/Tests/ContentTest.h"

// Last, for their macros.
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace Engine {
namespace {

// An X server of the test's own, and what a person and a window manager would do on it.
class Desktop {
 public:
  // Xvfb looks for a free display number itself and writes it, with a newline, to the descriptor
  // named after -displayfd, which it inherits. Reading it therefore also waits until the server is
  // up.
  Desktop() {
    int ends[2];
    if (pipe(ends) != 0) throw Framework::Error("no pipe");
    const std::string answer = std::to_string(ends[1]);
    const char* const words[] = {"Xvfb", "-displayfd",  answer.c_str(), "-screen",
                                 "0",    "1280x800x24", "-terminate",   nullptr};
    if (posix_spawnp(&_server, "Xvfb", nullptr, nullptr, const_cast<char**>(words), environ) != 0) {
      throw Framework::Error("Xvfb does not start");
    }
    // The parent must give up its own writing end. Otherwise the loop below would never see the
    // end of the pipe if the server ended without an answer.
    close(ends[1]);
    std::string display = ":";
    for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';) display += digit;
    close(ends[0]);
    // Must come before XOpenDisplay, which with a null name reads this variable, as does SDL
    // later.
    setenv("DISPLAY", display.c_str(), true);
    // This desktop has no message bus, and the attempt to launch one leaks inside its library.
    setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", true);
    // Some people's environment still has it.
    setenv("LIBGL_ALWAYS_INDIRECT", "1", true);
    _connection = XOpenDisplay(nullptr);
  }
  // The connection is closed while the server still runs. Waiting for the process after the signal
  // leaves no zombie behind.
  ~Desktop() {
    XCloseDisplay(_connection);
    kill(_server, SIGTERM);
    waitpid(_server, nullptr, 0);
    unsetenv("DISPLAY");
  }

  // Words for xdotool, with {0} for the window.
  void Do(std::string_view words) const {
    // ASSERT_EQ leaves only this method; the test itself goes on. Words without {0} are fine,
    // since the formatter ignores an argument that is not used.
    ASSERT_EQ(std::system(("xdotool " + fmt::format(fmt::runtime(words), TheWindow())).c_str()), 0);
  }
  unsigned long PixelAt(int x, int y) const {
    // The place counts from the upper left corner of the window. The mask keeps 24 bits, so on
    // this screen the result reads as 0xRRGGBB.
    XImage* const image = XGetImage(_connection, TheWindow(), x, y, 1, 1, 0xFFFFFF, ZPixmap);
    const unsigned long pixel = XGetPixel(image, 0, 0);
    XDestroyImage(image);
    return pixel;
  }
  // As some programs do that then vanish.
  void TakeFocus() const {
    // With None as the focus, the server discards keys until some window is given it. XSync sends
    // the buffered request and waits until the server has handled it.
    XSetInputFocus(_connection, None, RevertToNone, CurrentTime);
    XSync(_connection, False);
  }
  void PressCloseButton() const {
    // No window manager runs here, so the test sends the message that one would send. With an
    // empty event mask, it goes to the client that created the window.
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = TheWindow();
    event.xclient.message_type = XInternAtom(_connection, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = static_cast<long>(XInternAtom(_connection, "WM_DELETE_WINDOW", False));
    XSendEvent(_connection, event.xclient.window, False, 0, &event);
    XSync(_connection, False);
  }

 private:
  ::Window TheWindow() const {
    ::Window root, parent, *children = nullptr, shown = 0;
    unsigned count = 0;
    // Without a window manager nothing wraps the window in a frame, so it is a direct child of the
    // root. Children come from the lowest to the topmost, so the last viewable one wins. The
    // result is 0 while none is shown.
    XQueryTree(_connection, DefaultRootWindow(_connection), &root, &parent, &children, &count);
    for (const ::Window child : std::span(children, count)) {
      XWindowAttributes attributes;
      if (XGetWindowAttributes(_connection, child, &attributes) && attributes.map_state == IsViewable) shown = child;
    }
    XFree(children);
    return shown;
  }

  pid_t _server = 0;
  ::Display* _connection = nullptr;
};

class RealWindow : public ContentTest {
 protected:
  RealWindow()
      : ContentTest({{"Form.json", R"([{ "Canvas": {}, "GraphicRaycaster": {}, "children": {
      "Ok": { "Rectangle": "top-left 400x200", "Image": { "Sprite": "box", "Color": "#4CC94F" }, "Button": {} },
      "Name": { "Rectangle": "bottom *x200", "Image": "box", "InputField": {},
                "children": { "Text": { "Text": "" } } } } }])"}}) {}
};

TEST_F(RealWindow, ShowsFramesTakesClicksAndKeysIsResizedAndCloses) {
  const Desktop desktop;
  const Window window(*Application, "Test");
  // 720 * 9 / 16 = 405, and a height of 720 fits into the 800 of this screen.
  EXPECT_EQ(Screen::Size, (IntVector2{405, 720})) << "an upright phone that fits the desktop";
  Application->Assets().OpenScene("Form");
  Player me;
  me.Pause = std::chrono::milliseconds(5);
  me.Patience = 20;
  int clicks = 0, backs = 0;
  const Framework::Listener click(me.Wait("Ok").Find<Button>()->Clicked, [&] { ++clicks; });
  const Framework::Listener back(Input::Actions().Back.Performed, [&](const InputAction&) { ++backs; });
  me.WaitUntil([&] { return desktop.PixelAt(20, 20) == 0x4CC94F; }, "the button at the top");

  // Keys go to the window with the focus, which nobody else assigns on this desktop. --sync waits
  // until it has arrived.
  desktop.Do("windowfocus --sync {0} mousemove --window {0} 20 20 click 1 key Escape");
  me.WaitUntil([&] { return clicks == 1 && backs == 1; }, "a click and the back key");

  // Minimised while the button is down, it never hears of the release.
  const InputAction& press = Input::Actions().Finger0Touch;
  desktop.Do("mousedown 1");
  me.WaitUntil([&] { return press.IsPressed(); }, "a press");
  desktop.Do("windowunmap --sync {0} mouseup 1");
  me.WaitUntil([&] { return !press.IsPressed(); }, "the end of the press");
  // While unmapped, the window is not found by TheWindow, so here xdotool searches for it by its
  // title and passes it on to the next commands.
  desktop.Do("search --name Test windowmap --sync windowfocus --sync");
  EXPECT_EQ(clicks, 1);
  SDL_version version;
  SDL_GetVersion(&version);
  // The layer that provides SDL2 on top of SDL3 numbers its patches from 50.
  const bool runsOnSdl3 = version.patch >= 50;
  // The spare click happens 300 pixels below the button, where it cannot be counted even if it
  // does arrive. The double dash keeps -300 from being read as an option.
  if (runsOnSdl3) desktop.Do("mousemove_relative 0 300 click 1 mousemove_relative -- 0 -300");  // it loses this click
  desktop.Do("click 1");
  me.WaitUntil([&] { return clicks == 2; }, "the next click");
  SDL_GetTouchDeviceType(4711);  // as SDL does at the first touch of a screen that was plugged in
  desktop.Do("click 1");
  me.WaitUntil([&] { return clicks == 3; }, "a click beside a new touch screen");

  desktop.TakeFocus();
  me.WaitUntil([&] { return !Application->HasFocus(); }, "the loss of the focus");
  // One click must do both: bring the focus back and count as a click on the button.
  desktop.Do("click 1");
  me.WaitUntil([&] { return clicks == 4 && Application->HasFocus(); }, "a click by the player, who is back");

  // Pixel (260, 470) lies just inside the new lower right corner. It is white only when the field
  // has been laid out and drawn anew for 270x480.
  desktop.Do("windowfocus --sync {0} windowmove {0} 0 0 windowsize --sync {0} 270 480");
  me.WaitUntil([&] { return Screen::Size == IntVector2{270, 480} && desktop.PixelAt(260, 470) == 0xFFFFFF; },
               "the field at the new bottom");
  const auto typeUntil = [&](const std::string& keys, std::string_view text) {
    desktop.Do("key " + keys);
    me.WaitUntil([&] { return me.TextOf("Name") == text; }, keys);
  };
  desktop.Do("mousemove --window {0} 100 460 click 1");
  // The steps build on each other. BackSpace removes the x; then "hi" is copied, End drops the
  // selection, so that o is appended instead of replacing it; pasting gives "hio" + "hi"; cutting
  // everything leaves nothing.
  typeUntil("h i x BackSpace", "hi");
  typeUntil("ctrl+a ctrl+c End o", "hio");
  typeUntil("ctrl+v", "hiohi");
  typeUntil("ctrl+a ctrl+x", "");

  desktop.PressCloseButton();
  const std::int64_t before = Time::Frame();
  // Run must return before its 1000 frames are over, which shows that the close button ended it.
  Application->Run(1000);
  EXPECT_LT(Time::Frame() - before, 1000);
}

TEST_F(RealWindow, KeepsTheColoursWhereTheDriverWouldConvertThem) {
  const Desktop desktop;
  // Some drivers give a window that converts colours unasked.
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // newer test servers only have one through EGL
  SDL_InitSubSystem(SDL_INIT_VIDEO);               // first, because SDL forgets the next setting at its start
  SDL_GL_SetAttribute(SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, 1);
  const Window window(*Application, "Test");
  GLint encoding = 0;
  glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_BACK, GL_FRAMEBUFFER_ATTACHMENT_COLOR_ENCODING, &encoding);
  // The rest proves something only if the window really has such a buffer.
  ASSERT_EQ(encoding, GL_SRGB);

  Application->Assets().OpenScene("Form");
  Player me;
  me.Pause = std::chrono::milliseconds(5);
  me.Patience = 5;
  // If the values were converted on the way, the red of 0x4C = 76 would come out as about 148, and
  // the wait would fail.
  me.WaitUntil([&] { return desktop.PixelAt(20, 20) == 0x4CC94F; }, "the button in its own green");
}

TEST_F(RealWindow, SaysSoWhereThereIsNoDisplay) {
  // Otherwise SDL could open a window on a Wayland desktop where the test is run. An unset DISPLAY
  // and one without a server must then give the same error.
  unsetenv("WAYLAND_DISPLAY");
  for (const char* display : {"", ":4711"}) {
    *display ? setenv("DISPLAY", display, true) : unsetenv("DISPLAY");
    EXPECT_THAT([&] { Window(*Application, "Test"); },
                testing::ThrowsMessage<Framework::Error>(testing::StartsWith("There is no display")));
  }
}

}  // namespace
}  // namespace Engine
