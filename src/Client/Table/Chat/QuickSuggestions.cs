namespace Duzu;

/// <summary>A few emojis for the moment: the server says which ones there are, and when a moment calls for them.</summary>
public sealed class QuickSuggestionController : AbstractController<QuickSuggestionController>
{
    private const string EMOJI_PREFIX = "em";

    public IReadOnlyList<string> Emojis { get; private set; } = [];
    public float DurationInSec { get; private set; }
    /// <summary>A last card leads to all that can be said.</summary>
    public bool HasMore { get; private set; }

    public event Action<JSONNode>? Asked;

    public void OnExtendedLogin(JSONNode config)
    {
        Emojis = [.. config["msgs"].Texts().Select(text => text.Split(':')).Where(parts => parts is [EMOJI_PREFIX, { Length: > 0 }, ..]).Select(parts => parts[1])];
        (DurationInSec, HasMore) = (config["durationInSec"].Float, config["moreOption"].Bool);
        GameController.Instance.Processed -= Hear;
        GameController.Instance.Processed += Hear;
    }

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.Processed -= Hear;
        base.OnDestroyed();
    }

    private void Hear(InGamePacket packet)
    {
        if (packet is SocialInPacket { quickSuggestionData: { } moment } && Emojis.Count > 0) Log.Tell(Asked, listener => listener(moment));
    }
}

/// <summary>They slide in where the table says whose turn it is, and go by themselves. Whoever has to act never sees them.</summary>
public sealed class QuickSuggestionView : Component
{
    internal const float ShowAnimDuration = .3f;
    private const float HideAnimDuration = .3f, ShowDelay = 1;

    [Bound] private Frame Content = null!;
    [Bound] private Grid cardContainer = null!;
    [Bound] private Button Card = null!;

    private IReadOnlyList<string>? shown_;
    private long lastQuickSuggestionShow;

    private static QuickSuggestionController Suggestions => QuickSuggestionController.Instance;

    public event Action? MoreAsked;

    /// <summary>There is room for them, and nothing more important.</summary>
    public bool MayShow { get; set; }
    public bool IsShown => Content.Object.ActiveSelf;

    private float Below => -2 * Frame.Height;

    protected override void OnEnabled() => Suggestions.Asked += Show;

    protected override void OnDisabled()
    {
        if (QuickSuggestionController.NullableInstance is { } suggestions) suggestions.Asked -= Show;
        Close();
    }

    protected override void OnFrame()
    {
        if (!MayShow && IsShown) Close();
    }

    private void Show(JSONNode moment)
    {
        var now = Utils.MillisecondsNow();
        if (now - lastQuickSuggestionShow < (ShowDelay + ShowAnimDuration + Suggestions.DurationInSec) * 1000) return;
        lastQuickSuggestionShow = now;
        // What is suggested for has to be seen first.
        Schedule(() => SlideIn(moment), ShowDelay);
    }

    private void SlideIn(JSONNode moment)
    {
        if (!MayShow) return;
        Fill();
        Content.Object.SetActive(true);
        Content.AnchoredPosition = new(0, Below);
        Content.MoveAnchoredY(0, ShowAnimDuration).Ease(Ease.OutCubic);
        Schedule(SlideOut, ShowAnimDuration + Suggestions.DurationInSec);
        Count("popup", "show", moment["cl"].Text, moment["fa"].Text);
    }

    private void Fill()
    {
        if (ReferenceEquals(shown_, Suggestions.Emojis)) return;
        shown_ = Suggestions.Emojis;
        foreach (var card in cardContainer.Object.Children.ToArray()) card.Destroy();
        foreach (var id in shown_)
        {
            var card = Views.Copy(Card, cardContainer.Object);
            ItemArt.Show(card.GetComponent<Picture>()!, "emoji", id);
            card.Clicked += () =>
            {
                Count("chat", "Emoji_" + id);
                ChatController.Instance.SendEmoji(id);
                SlideOut();
            };
        }
        if (!Suggestions.HasMore) return;
        var more = Views.Copy(Card, cardContainer.Object);
        (more.GetComponent<Picture>()!.Art, more.GetComponent<Picture>()!.Ink) = ("Art/more", ViewValues.Color("cream"));
        more.Clicked += () =>
        {
            Count("button", "more");
            Close();
            MoreAsked?.Invoke();
        };
    }

    private void SlideOut()
    {
        CancelAll();
        Tweens.Kill(Content);
        Content.MoveAnchoredY(Below, HideAnimDuration).Ease(Ease.InCubic).OnComplete(Close);
    }

    private void Close()
    {
        CancelAll();
        Tweens.Kill(Content);
        Content.Object.SetActive(false);
    }

    private static void Count(string counter, string phylum, string classs = "", string family = "") =>
        TW.StatsController.CountV2(counter, 1, "quick_suggestion_toaster", phylum, classs, family, GameController.Instance.getCurrentGameInstanceId());
}

public sealed class QuickSuggestionsFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => QuickSuggestionController.Instance.OnExtendedLogin(answer.dataNode["quickSuggest"]);
}
