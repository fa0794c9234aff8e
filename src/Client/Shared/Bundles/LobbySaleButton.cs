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
    private IReadOnlyList<string>? words_;
    /// <summary>The visit, and the offer that was chosen for it: it stays for the whole visit, whatever else comes and goes.</summary>
    private static readonly PerSession<(int Visit, string Offer)> chosen_ = new(static () => default);

    private static LobbySaleButtonController Server => LobbySaleButtonController.Instance;

    internal static LobbyEntry? Offer => Server.Named ?? Chosen;

    protected override void OnEnabled() => Schedule(UpdateButtonUI, 0, Beat);

    protected override void OnDisabled() => CancelAll();

    private void UpdateButtonUI()
    {
        var named = Server.Named;
        Cards.Show(Offer is { } offer ? [offer] : []);
        ShowWords(named == null ? [] : Server.Words);
        RedDot.SetActive(Server.ShouldShowRedDot && LobbyNotificationController.Instance.HasDot(LobbySaleButtonFeature.Tile));
        Cards.SetNamed(Object.GetComponentInParent<LobbyLayout>() is not { HasNames: false });
    }

    /// <summary>The offer that the tile shows on this visit to the lobby; the next visit shows the next offer.</summary>
    private static LobbyEntry? Chosen
    {
        get
        {
            var (offers, visit) = (LobbyEntries.Running(LobbyPlace.Offer).ToArray(), DuzuCache.LobbyVisitCount);
            if (offers.Length == 0) return null;
            var offer = (chosen_.Value.Visit == visit ? Array.Find(offers, offer => offer.Name == chosen_.Value.Offer) : null) ?? offers[visit % offers.Length];
            chosen_.Value = (visit, offer.Name);
            return offer;
        }
    }

    /// <summary>Shows words; several pass by in turn. A purchase or another language can change them.</summary>
    private void ShowWords(IReadOnlyList<string> words)
    {
        if (words_?.SequenceEqual(words) == true) return;
        words_ = words;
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

/// <summary>A word on the ribbon of the lobby's tile for offers.</summary>
public sealed class LobbySaleCarouselItem : Component, ICarouselItem
{
    public Frame ItemRect => Frame;
}
