/*
 * Checks the SVG art from three sides: names as content spells them lead to a picture, the
 * pictures that looks and rewards call for exist, and the drawings keep to what the renderer can
 * show. The lookup tests compare strings from Pictures.Find and Pictures.Named, so they don't tell
 * whether the picture is there; Every_look_has_all_its_pictures does that through Resources. The
 * last two tests load the SVG text and draw or parse it. Because names come from Pictures.Looks
 * and Resources.List, a new look or picture is tested without a change here.
 */
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Duzu.Art;
using SkiaSharp;
using Svg.Skia;

namespace Duzu.Tests;

public partial class PicturesTests
{
    /// <summary>
    /// The rows fix the rules of the lookup: case doesn't matter, an id can be a number or a name
    /// (dice 2 and cheese are one look), and the classic or default look leaves its name out, so
    /// dice with no id and use 6 gives die-6. Where nothing closer fits there is a general picture,
    /// as for chest PLATINUM or flag ROW.
    /// </summary>
    [Theory]
    [InlineData("dice", "cheese", "face-3", "Art/die-cheese-3")]
    [InlineData("dice", "", "6", "Art/die-6")]
    [InlineData("Dice", "Cheese", "icon", "Art/die-cheese-corner")]
    [InlineData("dice", "2", "6", "Art/die-cheese-6")]
    [InlineData("dice", "24", "", "Art/die-dragon-corner")]
    [InlineData("dice", "royal-crowned", "2", "Art/die-royal-crowned-2")]
    [InlineData("trail", "1", "mark", "Art/trail-stars")]
    [InlineData("avatar", "1", "", "Art/avatar-fox")]
    [InlineData("emoji", "45", "", "Art/emoji-dragon-toast")]
    [InlineData("pawn", "default", "red-ready", "Art/pawn-red-ready")]
    [InlineData("pawn", "royal", "red-ready", "Art/pawn-royal-red")]
    [InlineData("pawn", "19", "", "Art/pawn-genie")]
    [InlineData("board", "beach", "cell-safe", "Art/cell-safe-beach")]
    [InlineData("board", "default", "cell-safe", "Art/cell-safe")]
    [InlineData("board", "rush", "tray", "Art/board-tray-rush")]
    [InlineData("chest", "GOLD", "open", "Art/chest-gold-open")]
    [InlineData("chest", "PLATINUM", "", "Art/chest")]
    [InlineData("flag", "IN", "", "Art/flag-in")]
    [InlineData("flag", "ROW", "", "Art/flag-world")]
    [InlineData("league", "0", "", "Art/league-bronze")]
    [InlineData("league", "3", "", "Art/league-gold")]
    [InlineData("reward", "voice_pack", "", "Art/voice-room")]
    public void Each_spelling_of_a_thing_leads_to_its_picture(string kind, string id, string use, string picture) =>
        Assert.Equal(picture, Pictures.Find(kind, id, use));

    /// <summary>
    /// Folder, extension and additions such as preview_, _icon and _lvl2 don't hinder the match. A
    /// name that leads nowhere gives null instead of a general picture.
    /// </summary>
    [Theory]
    [InlineData("leagues_copper_badge_big.png", "Art/league-bronze")]
    [InlineData("Sprite/Leagues/leagues_diamond_badge_big", "Art/league-legend")]
    [InlineData("CountryFlags/BD", "Art/flag-bd")]
    [InlineData("die-robot_lvl2.png", "Art/die-robot-corner")]
    [InlineData("preview_board-carpet.png", "Art/board-carpet")]
    [InlineData("board-carpet_icon.png", "Art/board-carpet")]
    [InlineData("frame-honey.png", "Art/frame-honey")]
    [InlineData("Art/coin", "Art/coin")]
    [InlineData("no such thing.png", null)]
    public void Picture_names_from_content_are_understood(string name, string? picture) => Assert.Equal(picture, Pictures.Named(name));

    [Fact]
    public void Every_look_has_all_its_pictures()
    {
        string[] colours = ["red", "green", "yellow", "blue"];
        // Spells out the names that each look needs: a dice look has six faces and a corner, so
        // cheese needs die-cheese-1 to die-cheese-6 and die-cheese-corner. A pawn look other than
        // classic needs four colours and one picture without a colour. A kind with no case of its
        // own needs one picture per look.
        var wanted = Pictures.Looks.SelectMany(kind => kind.Value.SelectMany(look => kind.Key switch
        {
            "dice" => Enumerable.Range(1, 6).Select(n => $"{n}").Append("corner").Select(part => look == "classic" ? $"die-{part}" : $"die-{look}-{part}"),
            "pawn" => look == "classic" ? colours.Select(colour => $"pawn-{colour}") : colours.Select(colour => $"pawn-{look}-{colour}").Append($"pawn-{look}"),
            "trail" => [$"trail-{look}", $"trail-{look}-icon"],
            "emoji" => [look == "grin" ? "emoji" : $"emoji-{look}"],
            _ => [$"{kind.Key}-{look}"],
        })).Concat(Pictures.Rewards);

        // Gathered into a list first, so that a failure names the missing pictures together
        // instead of stopping at the first.
        var missing = wanted.Where(name => !Resources.Exists("Art/" + name, ".svg")).ToList();
        Assert.Empty(missing);
    }

    /// <summary>To people who can't tell red from green both colours are the same olive: a light sign stands against a dark one.</summary>
    [Fact]
    public void Red_and_green_pawns_differ_in_lightness_too()
    {
        static double[] Lightness(string path)
        {
            using var svg = new SKSvg();
            var picture = svg.FromSvg(Resources.ReadText(path, ".svg"))!;
            using var bitmap = new SKBitmap((int)picture.CullRect.Width, (int)picture.CullRect.Height);
            using var canvas = new SKCanvas(bitmap);
            // Places that the drawing leaves open become white in both pictures, so they have a
            // ratio of 1 and don't count as a difference.
            canvas.Clear(SKColors.White);
            canvas.DrawPicture(picture);
            // Weighs the channels by how bright they look, after undoing the gamma: white gives 1,
            // black 0, pure red .2126 and pure green .7152.
            return [.. bitmap.Pixels.Select(p => .2126 * Math.Pow(p.Red / 255.0, 2.2) + .7152 * Math.Pow(p.Green / 255.0, 2.2) + .0722 * Math.Pow(p.Blue / 255.0, 2.2))];
        }
        static double Apart(string name)
        {
            var (red, green) = (Lightness($"Art/{name}-red"), Lightness($"Art/{name}-green"));
            // Pixels are compared in place, and one counts when red's is more than six times as
            // light as green's. White over black gives 1.05 / .05 = 21 and counts; the reverse
            // gives about .05 and doesn't, so the light sign must be on the red one.
            return red.Zip(green).Average(pair => (pair.First + .05) / (pair.Second + .05) > 6 ? 1.0 : 0);
        }
        var names = Pictures.Looks["pawn"].Select(look => look == "classic" ? "pawn" : $"pawn-{look}").Append("seat-mark").Append("base-rush");
        // A picture fails when under .3% of its pixels stand apart, which is fewer than 30 in one
        // of 100 by 100.
        Assert.Empty(names.Select(name => (name, Share: Apart(name))).Where(pair => pair.Share < .003).ToList());
    }

    /// <summary>What the renderer leaves out without a word (text without its font, filters, a reference to nothing) shows up here.</summary>
    [Fact]
    public void Every_picture_uses_only_what_the_renderer_draws()
    {
        string[] left = ["text", "filter", "style", "image", "mask", "foreignObject"];
        IEnumerable<string> Faults(string path)
        {
            var faults = new List<string>();
            var text = Resources.ReadText(path, ".svg");
            var elements = XDocument.Parse(text).Descendants().ToList();
            var ids = elements.Select(e => e.Attribute("id")?.Value).OfType<string>().ToList();
            faults.AddRange(elements.Where(e => left.Contains(e.Name.LocalName)).Select(e => $"{path}: <{e.Name.LocalName}>"));
            faults.AddRange(ids.GroupBy(id => id).Where(g => g.Count() > 1).Select(g => $"{path}: id {g.Key} twice"));
            // Except also drops repeats, so an id that is missing is told once however often the
            // picture refers to it.
            faults.AddRange(Reference().Matches(text).Select(m => m.Groups[1].Value).Except(ids).Select(id => $"{path}: no {id}"));
            if (!Name().IsMatch(path)) faults.Add($"{path}: name");
            using var svg = new SKSvg();
            // The pattern also fails on null, so a text that can't be loaded is reported here like
            // an empty drawing.
            if (svg.FromSvg(text) is not { CullRect: { Width: > 0, Height: > 0 } }) faults.Add($"{path}: draws nothing");
            return faults;
        }
        // Faults keeps its list and its SKSvg to itself, which is what lets the pictures be
        // checked in parallel.
        Assert.Empty(Resources.List("Art", ".svg").AsParallel().SelectMany(Faults));
    }

    [GeneratedRegex("""(?:url\(#|href="#)([^")]+)""")]
    private static partial Regex Reference();

    /// <summary>
    /// Lower-case words or digits joined by single hyphens, directly under Art: Art/die-cheese-3
    /// passes, Art/Die-3 and Art/die--3 don't.
    /// </summary>
    [GeneratedRegex("^Art/[a-z0-9]+(-[a-z0-9]+)*$")]
    private static partial Regex Name();
}
