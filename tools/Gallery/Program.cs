/*
 * Runs the gallery from the command line, as a window or as a tool that writes pictures and
 * reports. The arguments are read first, then EachView.Prepare runs, and then exactly one mode is
 * chosen: contact sheet, window, costs, checks, a folder of pictures or a single picture. The
 * order of the tests decides when several are asked for, so --costs wins over --room. All but the
 * sheet return through ExitCode.
 */
using System.Globalization;
using System.Numerics;
using Gallery;

string? name = null, png = null, language = null, sheet = null;
var (checksRoom, checksPanels, measures) = (false, false, false);
var size = (Width: 640, Height: 1138);
var (seconds, canvas) = (1.0, 0f);
for (var i = 0; i < args.Length; i++)
{
    // Moves i on to the value, so the loop doesn't read it again as an option.
    string Next() => i + 1 < args.Length ? args[++i] : throw new ArgumentException($"{args[i]} needs a value");
    switch (args[i])
    {
        case "--png": png = Next(); break;
        case "--sheet": sheet = Next(); break;
        case "--room": checksRoom = true; break;
        case "--costs": measures = true; break;
        // Panels are a kind of room check, so both flags are set; checksPanels alone would open
        // the window.
        case "--panels": checksRoom = checksPanels = true; break;
        case "--language": language = Next(); break;
        case "--canvas": canvas = float.Parse(Next(), CultureInfo.InvariantCulture); break;
        case "--after": seconds = double.Parse(Next(), CultureInfo.InvariantCulture); break;
        case "--size":
            size = Next().Split('x') is [var w, var h]
                ? (int.Parse(w, CultureInfo.InvariantCulture), int.Parse(h, CultureInfo.InvariantCulture))
                : throw new ArgumentException("A size is written 640x1138");
            break;
        case "--help":
            Console.WriteLine("""
                Gallery [VIEW] [--png FILE [--after SECONDS] [--canvas UNITS_ACROSS]] [--size WIDTHxHEIGHT] [--language NAME]
                Without a view: everything there is on one page.
                Gallery --sheet FILE.png ["die-*"]: all the art, or part of it, on one picture.
                Gallery [Popups/Game] --png FOLDER/: all views, or those of a folder, each on a picture.
                Gallery --room [Popups/Game]: texts of which something is missing or outside its place, and tiny ones, in all languages.
                Gallery --panels [Popups/Game]: what is outside, printed on something else, or can't be pressed, in all languages.
                Gallery --costs [Popups/Game]: what views cost to open, and at rest.
                """);
            return 0;
        // Anything unknown is taken as the view's name, a mistyped option too, and the last one
        // wins.
        case var other: name = other; break;
    }
}

EachView.Prepare();
if (sheet != null)
{
    ContactSheet.Write(sheet, name ?? "*");
    return 0;
}
Duzu.DuzuCache.Language = Enum.TryParse<Duzu.Languages>(language ?? "ENGLISH", true, out var chosen)
    ? chosen
    : throw new ArgumentException($"There are no texts in '{language}'");
// An empty name stands for all views, which suits checks, costs and a folder of pictures. A window
// or a single picture starts with the index page.
name ??= checksRoom || measures || png?.EndsWith('/') == true ? "" : "Gallery/Index";
// A logged failure turns any result into 1, so a script notices it even if the output was written.
int ExitCode(int code = 0) => Log.Failures > 0 ? 1 : code;
if (png == null && !checksRoom && !measures)
    return ExitCode(GameWindow.Run("Gallery", args, stage =>
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        new SceneObject("Gallery").AddComponent<LiveView>().Show(name);
    }));

var window = new Vector2(size.Width, size.Height);
if (measures)
{
    foreach (var cost in Costs.Of(window, name)) Console.WriteLine(cost);
    return ExitCode();
}
if (checksRoom)
{
    foreach (var fault in EachView.InAllLanguages(window, name, checksPanels ? PanelRoom.Faults : TextRoom.Faults)) Console.WriteLine(fault);
    return ExitCode();
}
if (png!.EndsWith('/'))
{
    EachView.Picture(window, name, png, seconds);
    return ExitCode();
}
using var stage = EachView.NewStage(window);
Log.Guard(() => Samples.Show(name));
// Keeps the picture's proportions: 1280 units across at 640x1138 make the stage 2276 high. The
// file is still saved at the width asked for.
if (canvas > 0) stage.Stage.Resize(new(canvas, canvas * size.Height / size.Width));
// Lets the view run in steps of a sixtieth of a second before the picture is taken, 60 steps for
// the default of one second.
EachView.Settle(stage.Stage, seconds, 1 / 60.0);
stage.SavePicture(png!, size.Width);
return ExitCode();
