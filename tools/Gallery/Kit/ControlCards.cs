/*
 * Small live demos of controls, each a component whose [Bound] fields must be filled before it
 * starts. Steady motion is worked out afresh from the real clock in OnFrame, so it keeps no state
 * between frames. Reactions are wired in OnStarted as callbacks, which then wait for a hold, a
 * timer or a cell that needs its content.
 */
using System.Globalization;

namespace Gallery;

internal sealed class TitleCard : Component
{
    [Bound] private Cube die_ = null!;

    protected override void OnFrame()
    {
        var time = (float)Clock.RealTime;
        // X swings between 12 and 48 and Z between -10 and 10, while Y grows by 50 a second. The
        // .7 keeps X and Z out of step.
        die_.Rotation = new(30 + 18 * MathF.Sin(time), time * 50, 10 * MathF.Sin(time * .7f));
    }
}

internal sealed class ButtonsCard : Component
{
    [Bound] private ParticleEmitter confetti_ = null!;
    [Bound] private Button hold_ = null!;

    private void Celebrate() => confetti_.Burst();

    protected override void OnStarted() => hold_.AddComponent<Holding>().Held = () =>
    {
        hold_.Label!.Text = "Held!";
        Tween.Call(1, () => hold_.Label.Text = "Hold me").Target(hold_);
    };

    private sealed class Holding : Component, IPointerHold
    {
        /// <summary>
        /// Has to be set right after the component is added, because a hold calls it directly.
        /// </summary>
        public Action Held = null!;
        public void OnPointerHold(Touch touch) => Held();
    }
}

internal sealed class ChoicesCard : Component
{
    [Bound] private ProgressBar[] bars_ = [];

    protected override void OnFrame()
    {
        // The wave goes from 0 to 1 and back in about 5.2 seconds, so the first bar rises from .15
        // to .9 while the second falls from .9 to .3.
        var wave = .5f - .5f * MathF.Cos((float)Clock.RealTime * 1.2f);
        (bars_[0].Value, bars_[1].Value) = (.15f + .75f * wave, .9f - .6f * wave);
    }
}

internal sealed class PagesCard : Component
{
    private static readonly (string Art, string Name)[] pages_ =
        [
            ("chest-gold", "Gold chest"), ("lantern", "Lantern Rush"), ("trophy", "Sunday Cup"), ("die-cosmos-corner", "Cosmos die"),
            ("gift", "A gift for you"),
        ];

    protected override void OnStarted()
    {
        var pager = GetComponent<BannerScrollSnapPooled>()!;
        pager.InitPooled(pages_.Length, (cell, i) =>
        {
            cell.FindDeep("Picture")!.GetComponent<Picture>()!.Art = "Art/" + pages_[i].Art;
            cell.FindDeep("Name")!.GetComponent<Label>()!.Text = pages_[i].Name;
        });
    }
}

/// <summary>Thousands of cells, few of which exist. The player's own row stays in sight.</summary>
internal sealed class ListsCard : Component
{
    private const int Own = 511;
    private static readonly string[] names_ = ["Clover", "Marmalade", "Otis", "Juniper", "Pepper", "Waffles", "Indigo", "Biscuit", "Saffron", "Hazel", "Ziggy"];
    private static readonly string[] faces_ = ["fox", "owl", "cat", "bear", "koala", "frog", "lion", "penguin", "deer", "hare", "mouse", "parrot", "badger"];

    [Bound] private CellList faces = null!;
    [Bound] private CellList players_ = null!;

    protected override void OnStarted()
    {
        faces.Fill = (i, cell) => cell.GetComponent<Picture>()!.Art = Face(i);
        faces.Count = 5000;
        players_.Fill = Fill;
        players_.Docked = Own;
        players_.Count = 1000;
        // The cast cuts the quotient before 3 is added: an offset of 1000 gives 5 + 3 = 8.
        Schedule("Roll", () => faces.ScrollAtSpeed((int)(faces.View.Offset.X / 184) + 3, 260), 2, 3);
    }

    /// <summary>
    /// 7 shares no factor with the 13 faces, so 13 neighbours in a row all differ: 0 gives fox, 1
    /// penguin, 2 owl.
    /// </summary>
    private static string Face(int i) => "Art/avatar-" + faces_[i * 7 % faces_.Length];

    private static void Fill(int index, SceneObject cell)
    {
        void Set(string name, string text) => cell.FindDeep(name)!.GetComponent<Label>()!.Text = text;
        Set("Place", $"{index + 1}");
        Set("Name", index == Own ? "You" : names_[index * 5 % names_.Length]);
        // Drops by 87 a row and stays positive to the end of the 1000 rows, where index 999 has
        // 11,487.
        Set("Coins", (98_400 - 87 * index).ToString("N0", CultureInfo.InvariantCulture));
        cell.FindDeep("Face")!.GetComponent<Picture>()!.Art = Face(index);
        // Written for both outcomes, so a cell that showed the player's row before loses the look
        // when it gets another index.
        cell.GetComponent<Looks>()!.Set("selected", index == Own);
    }
}

internal sealed class TextCard : Component, IPointerClick
{
    [Bound] private Frame box_ = null!;
    [Bound] private Label tags_ = null!;

    static TextCard() => TextLook.Register("Sticker", new(6, new(0xFFFFCB3B)));

    public void OnPointerClick(Touch touch)
    {
        // A tap beside the links gives null and leaves the text alone. Once a link has replaced
        // the placeholder, there is normally nothing left for later taps to replace.
        if (tags_.LinkAt(touch.Position) is { } link) tags_.Text = tags_.Text.Replace("waiting for a tap", link);
    }

    protected override void OnFrame() => box_.Width = 700 + 400 * MathF.Sin((float)Clock.RealTime * .8f);
}
