namespace Duzu;

/// <summary>One place in the lobby for all offers: the one that the server names, or else one of them for each visit.</summary>
public sealed class LobbySaleButton : Component
{
    private const float Beat = .5f;

    [Bound] private LobbyCards Cards = null!;
    [Bound] private SceneObject RedDot = null!;
    [Bound] private SceneObject badgeLayer = null!;
    [Bound] private CarouselEffect CarouselEffect = null!;
    [Bound] private LobbySaleCarouselItem caroselBadgeText = null!;
    private readonly List<LobbySaleCarouselItem> newCarouselList = [];
    private static int visits_;

    private static LobbySaleButtonController Server => LobbySaleButtonController.Instance;

    protected override void OnEnabled()
    {
        Schedule(UpdateButtonUI, 0, Beat);
        visits_++;
    }

    protected override void OnDisabled() => CancelAll();

    private void UpdateButtonUI()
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
        badgeLayer.SetActive(words.Count > 0);
        CarouselEffect.StopEffect();
        foreach (var word in newCarouselList) word.Object.Destroy();
        newCarouselList.Clear();
        newCarouselList.AddRange(words.Select(text =>
        {
            var word = Views.Copy(caroselBadgeText, CarouselEffect.Object);
            word.GetComponent<Label>()!.Text = text;
            return word;
        }));
        if (words.Count > 1) CarouselEffect.StartEffect(newCarouselList);
    }
}

/// <summary>A word on its ribbon.</summary>
public sealed class LobbySaleCarouselItem : Component, ICarouselItem
{
    public Frame ItemRect => Frame;
}
