using System.Numerics;

namespace Duzu;

/// <summary>
/// Gives every part of a result a place of its own. In a broad window the feast is at the left, the places are at the right, and below both stands what the
/// game has brought; in an upright one they stand one above the other. What isn't there leaves its room to the feast.
/// </summary>
public sealed class ResultLayout : Component, IPointerClick
{
    private const float Broad = 1857, Upright = 1280, Edge = 48, Group = 24;
    private const float Side = 888, SideWidth = 921, FeastWidth = 792, WholeWidth = Broad - 2 * Edge;
    private const float Plank = 212, SecondPlank = 228, LeastHeight = 1040, Between = 14, Settles = .28f, UprightButton = 176, MainWay = .55f, OnPlate = 26;
    /// <summary>How high the player's own card is: of two cards it has this part of the room; among more it's this many times as high as another.</summary>
    private const float MineOfTwo = .57f, MineOfMany = 1.16f;

    [Bound] private Frame Choice = null!;
    private Frame winners_ = null!, title_ = null!, level_ = null!, coins_ = null!, clip_ = null!, share_ = null!;
    private Frame[] lostCoins_ = [];
    private ResultStall stall_ = null!;
    private ResultPurse purse_ = null!;
    private SceneObject places_ = null!;
    private float notesRoom_ = 1, clipRoom_ = 1, plankRoom_ = 1, planksRoom_ = 1;
    private float left_;

    protected override void OnCreated()
    {
        // The popup itself and the purse have most of them, too.
        (winners_, title_, share_) = (Find("Winners"), Find("HeaderText"), Find("CameraBtn"));
        (level_, coins_, clip_, lostCoins_) = (Find("LevelLayer"), Find("CoinsLayer"), Find("Clip"), [Find("RecoverCoinInner"), Find("RecoverCoinOuter")]);
        (stall_, purse_) = (Object.GetComponentInChildren<ResultStall>(true)!, Object.GetComponentInChildren<ResultPurse>(true)!);
        places_ = GetComponent<PopupComponent>()!.Content!;
        Toast.OnButtons = () => this.Exists() && Object.IsActive && PopupLayer.IsBroad(Frame.Size) ? Choice : null;
    }

    private Frame Find(string name) => Object.FindDeep(name)!.Frame;

    /// <summary>Places all at once: the first picture of a result is right already.</summary>
    internal void Begin()
    {
        notesRoom_ = plankRoom_ = planksRoom_ = 1;
        clipRoom_ = IsClipDue ? 1 : 0;
        OnFrame();
    }

    private bool HasLostCoins => lostCoins_.Any(part => part.Object.ActiveSelf);
    private bool IsClipDue => !stall_.IsLaid && purse_.IsClipDue;
    private bool IsWorthSomething => coins_.Object.ActiveSelf;
    private ResultCard[] Cards => [.. places_.GetComponentsInChildren<ResultCard>(false)];
    private bool IsTeamGame => places_.GetComponent<ResultCardTwoVTwo>() != null;

    protected override void OnFrame()
    {
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        stall_.Object.SetActive(IsWorthSomething);
        // Until the server has answered there is room for everything; then what isn't needed goes to the rest.
        Settle(ref notesRoom_, IsWorthSomething && (!stall_.IsLaid || stall_.HasNotes || HasLostCoins));
        Settle(ref clipRoom_, clip_.Object.ActiveSelf || IsClipDue);
        Settle(ref plankRoom_, !stall_.IsLaid || stall_.HasThings);
        Settle(ref planksRoom_, IsWorthSomething && !isBroad && (!stall_.IsLaid || stall_.HasTwoPlanks));
        left_ = (Frame.Width - (isBroad ? Broad : Upright)) / 2;
        if (isBroad) PutBroad();
        else PutUpright();
        stall_.PlankObjects[0].SetActive(plankRoom_ == 1);
        stall_.Arrange(isBroad);
    }

    private static void Settle(ref float part, bool isNeeded)
    {
        var step = Math.Max(.01f, Clock.Delta / Settles);
        part = isNeeded ? Math.Min(1, part + step) : Math.Max(0, part - step);
    }

    /// <summary>Ends all motion after a press beside the buttons: everything stands in its place, and all numbers are final.</summary>
    public void OnPointerClick(Touch touch)
    {
        stall_.Hurry();
        purse_.Hurry();
    }

    /// <summary>Places a part, from the top left corner of the screen that was drawn.</summary>
    private void Put(Frame part, float x, float y, float width, float height)
    {
        (part.AnchorMin, part.AnchorMax) = (new(0, 1), new(0, 1));
        part.Size = new(width, height);
        part.AnchoredPosition = new(left_ + x + width * part.Pivot.X, -y - height * (1 - part.Pivot.Y));
    }

    private void PutBroad()
    {
        var height = Frame.Height;
        var (buttons, isLow) = (height - 168, height < LeastHeight);
        var stall = IsWorthSomething ? buttons - plankRoom_ * (isLow ? 220 : 236) : buttons;
        Put(share_, Edge, 24, 104, 116);
        Put(level_, Side, 24, 561, 76);
        Put(coins_, 1465, 24, 344, 76);
        // A low window leaves less above the plank.
        Put(stall_.PlankObjects[0].Frame, Edge, buttons - Group - Plank, WholeWidth, Plank);
        stall_.PlankObjects[1].SetActive(false);
        PutNotes(Edge, stall - Group - 116, FeastWidth, 116);
        var plate = stall - Group - notesRoom_ * 140 - 128;
        // Two winners stand between the share button and the places.
        var largest = IsTeamGame ? 1.03f - .2f * notesRoom_ : IsWorthSomething ? 1.1f : FeastWidth / winners_.Width;
        PutFeast(Edge + FeastWidth / 2, 24, plate, new(IsTeamGame ? FeastWidth : 696, 128), largest);
        PutPlaces(stall - Group, IsWorthSomething ? 116 : 24);
        PutButtons(buttons, 144);
    }

    private void PutUpright()
    {
        var buttons = Frame.Height - 236;
        Put(share_, Edge, 40, 104, 116);
        Put(level_, 176, 54, 688, 76);
        Put(coins_, Edge + 840, 54, 344, 76);
        Put(clip_, Edge, buttons - Group - 132, 1184, 132);
        var foot = buttons - Group - clipRoom_ * 156;
        var planks = IsWorthSomething ? foot - plankRoom_ * Plank - planksRoom_ * SecondPlank : foot;
        Put(stall_.PlankObjects[0].Frame, Edge, planks, 1184, Plank);
        Put(stall_.PlankObjects[1].Frame, Edge, planks + SecondPlank, 1184, Plank);
        stall_.PlankObjects[1].SetActive(planksRoom_ == 1);
        PutNotes(Edge, planks - Group - 132, 1184, 132);
        PutUprightPlaces(planks - Group - notesRoom_ * 156 - 8);
        PutButtons(buttons, UprightButton);
    }

    private void PutNotes(float x, float y, float width, float height)
    {
        stall_.NotesFrame.Object.SetActive(!HasLostCoins);
        foreach (var part in lostCoins_.Append(stall_.NotesFrame)) Put(part, x, y, width, height);
    }

    /// <summary>Places the winners on their plate, as large as there is room.</summary>
    private void PutFeast(float middle, float top, float plate, Vector2 plateSize, float largest)
    {
        Put(title_, middle - plateSize.X / 2, plate, plateSize.X, plateSize.Y);
        var (size, foot) = (winners_.Size, plate + OnPlate);
        var scale = Math.Min((foot - top) / size.Y, largest);
        // The room that is left over is above and below the winners.
        foot -= (foot - top - size.Y * scale) / 3;
        Put(winners_, middle - size.X / 2, foot - size.Y * (1 + scale) / 2, size.X, size.Y);
        winners_.Scale = new(scale);
    }

    private void PutPlaces(float foot, float top)
    {
        var panel = places_.GetComponent<Column>()!;
        panel.Padding = new(24, 26, 24, 44);
        var room = foot - top;
        // Others still play: only those who have finished stand there.
        var wished = Cards.Length == 1 ? Math.Min(room, 368) : room;
        Put(places_.Frame, Side, top + (room - wished) / 2, SideWidth, wished);
        SetHeights(wished - 70);
    }

    private void PutUprightPlaces(float foot)
    {
        var rows = Cards.Length switch { 1 => 240, 2 => 374, 3 => 360, _ => 440f };
        // What a high window has more goes to the places first, then to the feast.
        rows += Math.Clamp((foot - 98 - 42 - rows - 500) * .4f, 0, rows * .5f);
        places_.GetComponent<Column>()!.Padding = new(36, 98, 36, 42);
        Put(places_.Frame, Edge, foot - rows - 140, 1184, rows + 140);
        SetHeights(rows);
        PutFeast(Upright / 2, 150, foot - rows - 140 - 68, new(IsTeamGame ? 1000 : 800, 152), IsTeamGame ? 1.6f : IsWorthSomething ? 2.05f : 1);
    }

    private void SetHeights(float room)
    {
        var cards = Cards;
        if (cards.Length == 0) return;
        room -= (cards.Length - 1) * Between + (IsTeamGame ? 6 : 0);
        var mine = Array.FindIndex(cards, card => card.IsMine);
        var own = mine < 0 ? room / cards.Length : cards.Length switch
        {
            1 => room,
            2 => room * MineOfTwo,
            var many => room * MineOfMany / (many - 1 + MineOfMany),
        };
        var other = mine < 0 ? own : (room - own) / Math.Max(1, cards.Length - 1);
        for (var i = 0; i < cards.Length; i++) cards[i].SetHeight(i == mine ? own : other);
    }

    /// <summary>Places the button for home, in a broad window a clip below the feast, and the other ways on. One that is missing leaves its room.</summary>
    private void PutButtons(float top, float height)
    {
        var isBroad = height < UprightButton;
        Put(Choice, Edge, top, isBroad ? WholeWidth : Upright - 2 * Edge, height);
        var ways = Choice.Object.Children.Where(way => way.ActiveSelf).Select(way => way.Frame).ToArray();
        if (ways.Length == 0) return;
        var home = ways.Length == 1 ? Choice.Width : isBroad ? 384 : ways.Length > 2 ? 264 : 360;
        var from = home + Group;
        if (isBroad)
        {
            (home, from) = (float.Lerp(home, 232, clipRoom_), float.Lerp(from, Side - Edge, clipRoom_));
            // The clip stands among the buttons without being one. A press that was meant for a way that has just gone must not hit it.
            var isLast = ways.Length == 1 && Choice.Object.GetComponent<CanvasGroup>()!.BlocksPointer;
            Put(clip_, Edge + 256, top, isLast ? WholeWidth - 256 : 536, height);
        }
        Stand(ways[0], 0, home, height);
        var next = ways[1..];
        var room = Choice.Width - from - Group * (next.Length - 1);
        foreach (var way in next)
        {
            // The last one is the main way on.
            var width = next.Length == 1 ? room : way == next[^1] ? room * MainWay : room * (1 - MainWay) / (next.Length - 1);
            Stand(way, from, width, height);
            from += width + Group;
        }
    }

    private static void Stand(Frame way, float x, float width, float height)
    {
        (way.AnchorMin, way.AnchorMax, way.Size) = (new(0, .5f), new(0, .5f), new(width, height));
        way.AnchoredPosition = new(x + width * way.Pivot.X, (way.Pivot.Y - .5f) * height);
    }
}
