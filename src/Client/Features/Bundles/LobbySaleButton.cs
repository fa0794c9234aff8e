namespace Duzu;

/// <summary>One place in the lobby for all offers: the one that the server names, or else one of them for each visit.</summary>
public sealed class LobbySaleButton : Component
{
    private const float Beat = .5f;

    [Bound] private LobbyCards Cards = null!;
    [Bound] private SceneObject RedDot = null!;
    [Bound] private SceneObject Ribbon = null!;
    [Bound] private CarouselEffect Words = null!;
    [Bound] private LobbySaleCarouselItem Word = null!;
    private readonly List<LobbySaleCarouselItem> words_ = [];
    private static int visits_;

    private static LobbySaleButtonController Server => LobbySaleButtonController.Instance;

    protected override void OnEnabled()
    {
        Schedule(Refresh, 0, Beat);
        visits_++;
    }

    protected override void OnDisabled() => CancelAll();

    private void Refresh()
    {
        var named = Server.Named;
        if (Cards.Show(named != null ? [named] : [.. LobbyEntries.Running(LobbyPlace.Offer)]))
        {
            foreach (var (i, card) in Cards.Objects.Index()) card.SetActive(i == visits_ % Cards.Count);
            ShowWords(named == null ? [] : Server.Words);
        }
        RedDot.SetActive(named != null && Server.ShouldShowRedDot);
        // As its neighbours: below a season's strip there is no room for names.
        Cards.SetNamed(!LobbyEntries.Running(LobbyPlace.Season).Any());
    }

    /// <summary>Several pass by in turn.</summary>
    private void ShowWords(IReadOnlyList<string> words)
    {
        Ribbon.SetActive(words.Count > 0);
        Words.StopEffect();
        foreach (var word in words_) word.Object.Destroy();
        words_.Clear();
        words_.AddRange(words.Select(text =>
        {
            var word = Views.Copy(Word, Words.Object);
            word.GetComponent<Label>()!.Text = text;
            return word;
        }));
        if (words.Count > 1) Words.StartEffect(words_);
    }
}

/// <summary>A word on its ribbon.</summary>
public sealed class LobbySaleCarouselItem : Component, ICarouselItem
{
    public Frame ItemRect => Frame;
}
