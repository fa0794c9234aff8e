namespace Duzu;

/// <summary>One place in the lobby for all offers: the one that the server names, or else one of them for each visit.</summary>
public sealed class LobbySaleButton : Component
{
    private const float Beat = .5f, WordTime = 2.5f, SlideTime = .35f;

    [Bound] private LobbyCards Cards = null!;
    [Bound] private SceneObject RedDot = null!;
    [Bound] private SceneObject Ribbon = null!;
    /// <summary>The one that is read, and the one that comes next.</summary>
    [Bound] private Label[] Word = [];
    private static int visits_;
    private int word_;

    private static LobbySaleButtonController Server => LobbySaleButtonController.Instance;

    protected override void OnEnabled()
    {
        Schedule(Refresh, 0, Beat);
        visits_++;
        Schedule(NextWord, WordTime, WordTime);
    }

    protected override void OnDisabled() => CancelAll();

    private void Refresh()
    {
        var named = Server.Named;
        if (Cards.Show(named != null ? [named] : [.. LobbyEntries.Running(LobbyPlace.Offer)]))
        {
            foreach (var (i, card) in Cards.Objects.Index()) card.SetActive(i == visits_ % Cards.Count);
            var word = named == null ? null : Server.Words.FirstOrDefault();
            Ribbon.SetActive(word != null);
            (Word[0].Text, word_) = (word ?? "", 0);
        }
        RedDot.SetActive(named != null && Server.ShouldShowRedDot);
        // As its neighbours: below a season's strip there is no room for names.
        Cards.SetNamed(!LobbyEntries.Running(LobbyPlace.Season).Any());
    }

    private void NextWord()
    {
        if (!Ribbon.IsActive || Server.Words is not { Count: > 1 } words) return;
        word_ = (word_ + 1) % words.Count;
        var width = Ribbon.Frame.Width;
        Word[1].Text = words[word_];
        Word[1].Frame.AnchoredPosition = new(width, 0);
        Word[0].Frame.MoveAnchored(new(-width, 0), SlideTime);
        Word[1].Frame.MoveAnchored(new(0, 0), SlideTime);
        (Word[0], Word[1]) = (Word[1], Word[0]);
    }
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry Offers = new()
    {
        Name = "offers", Place = LobbyPlace.Event, KeptPlace = 2, View = "Widgets/LobbySaleButton", Open = () => { },
        IsThere = () => Running(LobbyPlace.Offer).Any() || LobbySaleButtonController.Instance.Named != null,
    };
}
