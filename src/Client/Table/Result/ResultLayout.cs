using System.Numerics;

namespace Duzu;

/// <summary>In a broad window the feast is at the left, the places are at the right, and all that can be done stands in one row at the foot.</summary>
public sealed class ResultLayout : Component
{
    private const float Upright = 1184, AroundMain = 384, LeastStage = .48f, Spacing = 28;
    /// <summary>In a broad window, so that what the game has brought has room beside the winner.</summary>
    private const float MostStage = .78f;
    private const float SideWidth = 1032, PanelWidth = 984, Edge = 48, Top = 116, Foot = 36, ChoiceHeight = 144, CardHeight = 184,
        LeastCard = 92, BelowWinner = 120;
    private static readonly Vector4 padding_ = new(36, 104, 36, 64), broadPadding_ = new(28, 32, 28, 48);

    [Bound] private SceneObject Main = null!, Side = null!;
    [Bound] private Frame Choice = null!;
    private Frame stage_ = null!, winners_ = null!, title_ = null!, clip_ = null!, added_ = null!;
    private SceneObject lostCoins_ = null!;
    private FoldingColumn panel_ = null!;
    private float gap_;
    private bool? isBroad_;

    /// <summary>Two winners reach below the share button.</summary>
    private float AboveMain => GetComponent<ResultPopupTwoVTwo>() != null ? Top : Edge;

    private Frame Find(string name) => Object.FindDeep(name)!.Frame;

    protected override void OnCreated()
    {
        (stage_, winners_, title_, clip_) = (Find("Stage"), Find("Winners"), Find("HeaderText"), Find("Clip"));
        (lostCoins_, added_) = (Find("RecoverCoinOuter").Object, Find("ResultPopupEventFLayer"));
        panel_ = GetComponent<PopupComponent>()!.Content!.GetComponent<FoldingColumn>()!;
        gap_ = panel_.Spacing;
        Toast.OnButtons = () => this.Exists() && Object.IsActive && isBroad_ == true ? Choice : null;
    }

    /// <summary>The first picture of it is right already.</summary>
    protected override void OnEnabled() => OnFrame();

    protected override void OnFrame()
    {
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        if (isBroad != isBroad_) Put(isBroad);
        PutAdded(isBroad);
        // The winner's picture makes room for the rest, and the places for each other.
        var rest = Main.Children.Where(part => part.ActiveSelf && part != stage_.Object).Sum(part => (part.Name == "Gap" ? 0 : part.Frame.Height) + Spacing);
        var height = winners_.Height - (isBroad ? BelowWinner : 0);
        var scale = Math.Clamp(Math.Min((Main.Frame.Height - (isBroad ? AboveMain + Foot + ChoiceHeight + Spacing : AroundMain) - rest) / height,
            Main.Frame.Width / winners_.Width), LeastStage, isBroad ? MostStage : 1);
        (stage_.Height, winners_.Scale) = (height * scale, new(scale));
        if (isBroad) FitCards();
    }

    /// <summary>What the game has added stands below the plate, or below the places where lost coins are offered there.</summary>
    private void PutAdded(bool isBroad)
    {
        var place = isBroad && lostCoins_.ActiveSelf ? Side : Main;
        if (added_.Object.Parent == place) return;
        added_.Object.SetParent(place, false);
        if (place == Main) added_.Object.SiblingIndex = clip_.Object.Parent == Main ? clip_.Object.SiblingIndex : Main.Children.Count - 1;
        added_.Width = place == Side ? PanelWidth : WidthInMain(isBroad);
    }

    private float WidthInMain(bool isBroad) => Math.Min(Upright - 16, (isBroad ? Frame.Width - SideWidth : Frame.Width) - 2 * Edge);

    private void FitCards()
    {
        // A column that was folded at first remembers how broad it was.
        panel_.Frame.Width = PanelWidth;
        var cards = panel_.Object.GetComponentsInChildren<ResultCard>(false).ToArray();
        if (cards.Length == 0) return;
        var room = Frame.Height - Top - Foot - ChoiceHeight - Spacing;
        if (added_.Object.Parent == Side && added_.Object.ActiveSelf) room -= added_.Height + Spacing;
        var others = panel_.Frame.Height - cards.Sum(card => card.Frame.Height);
        SetCards(Math.Clamp((room - others) / cards.Length, LeastCard, CardHeight));
        var height = others + cards.Sum(card => card.Frame.Height);
        var scale = Math.Min(1, room / height);
        panel_.Frame.Scale = new(scale);
        // What it gives up is there for what stands below it.
        Side.GetComponent<Column>()!.Spacing = Spacing - (1 - scale) * height;
    }

    private void SetCards(float height)
    {
        foreach (var card in panel_.Object.GetComponentsInChildren<ResultCard>(true)) card.SetHeight(height);
    }

    private void Put(bool isBroad)
    {
        isBroad_ = isBroad;
        var panel = panel_.Frame;
        panel.Object.SetParent(isBroad ? Side : Main, false);
        // After the winner's picture.
        if (!isBroad) panel.Object.SiblingIndex = 1;
        (panel.Width, panel.Scale, panel_.Padding, panel_.Spacing) = (isBroad ? PanelWidth : Upright, Vector2.One, isBroad ? broadPadding_ : padding_, isBroad
            ? 10
            : gap_);
        panel.Pivot = new(isBroad ? 1 : .5f, isBroad ? 1 : .5f);
        if (!isBroad) SetCards(CardHeight);

        title_.Object.SetParent(isBroad ? Main : panel.Object, false);
        title_.IsFree = !isBroad;
        if (isBroad) title_.Object.SiblingIndex = 1;
        else (title_.AnchorMin, title_.AnchorMax, title_.AnchoredPosition) = (new(.5f, 1), new(.5f, 1), default);

        clip_.Object.SetParent(isBroad ? Choice.Object : Main, false);
        if (isBroad) clip_.Object.SiblingIndex = 1;
        clip_.Size = isBroad ? new(560, ChoiceHeight) : new(860, 108);

        foreach (var part in new[] { lostCoins_.Frame, added_ }) part.Width = WidthInMain(isBroad);
        Main.Frame.Stretch(right: isBroad ? SideWidth : 0);
        Main.GetComponent<Column>()!.Padding = isBroad ? new(0, AboveMain, 0, Foot + ChoiceHeight + Spacing) : new(0, 100, 0, 284);
        Choice.Width = isBroad ? Frame.Width - 2 * Edge : Upright;
        Choice.AnchoredPosition = new(0, isBroad ? Foot : 60);
        foreach (var button in Choice.Object.Children) button.Frame.Height = isBroad ? ChoiceHeight : 176;
        Find("CoinsLayer").AnchoredPosition = new(isBroad ? Frame.Width / 2 - Edge - 190 : 402, isBroad ? -12 : -48);
        Find("CameraBtn").AnchoredPosition = new(isBroad ? -Frame.Width / 2 + Edge + 52 : -540, -40);
    }
}
