namespace Duzu;

/// <summary>An entry as a strip, a tile, a round button, a place of the bar or a line of a list: each shows what it has a part for.</summary>
public class LobbyCard : Component
{
    [Bound(Optional = true)] protected Picture? Icon = null;
    [Bound(Optional = true)] private Label? TitleName = null;
    [Bound(Optional = true)] private SceneObject? Clock = null;
    [Bound(Optional = true)] private SceneObject? Coin = null;
    [Bound(Optional = true)] private Label? Value = null;
    /// <summary>The parts that show progress; hidden while there is none to show.</summary>
    [Bound(Optional = true)] private SceneObject[] ProgressionLayer = [];
    [Bound(Optional = true)] protected ProgressBar? Bar = null;
    [Bound(Optional = true)] private Label? Next = null;
    /// <summary>Shows a place or points.</summary>
    [Bound(Optional = true)] private Label? RankText = null;
    [Bound(Optional = true)] private SceneObject? RankLayer = null;
    [Bound(Optional = true)] private FeatureNotifComponent? Badge = null;
    [Bound(Optional = true)] private Animator? ButtonAnimator = null;
    [Bound(Optional = true)] private SceneObject? Sale = null;
    [Bound(Optional = true)] private Label? SaleText = null;
    [Bound(Optional = true)] private SceneObject? ToolTip = null;
    [Bound(Optional = true)] private SceneObject? RewardGlow = null;

    private const float ProgressTime = .8f, LeastBroad = 200;
    private static readonly PerSession<Dictionary<string, float>> oldProgress_ = new(() => []);
    private float? shown_;

    public LobbyEntry Entry { get; private set; } = null!;
    /// <summary>The frame of the card's picture.</summary>
    internal Frame Face => Icon?.Frame ?? Frame;
    /// <summary>Whether the card stands in a list, where the player wants to see all that waits.</summary>
    private bool IsListed => Object.GetComponentInParent<PopupComponent>() != null;
    protected void DeActiveRedDot() => Badge?.SetRedCount(0, false);
    /// <summary>The number on the card's badge.</summary>
    protected int redCount => Badge?.redCount ?? 0;

    public void Show(LobbyEntry entry)
    {
        Entry = entry;
        Badge?.SetZaziraviFeature(IsListed ? null : entry.Feature);
        Object.Name = entry.Name;
        if ((Icon ?? GetComponent<Button>()?.Icon) is { } icon) icon.Art = entry.FeatureSprite;
        if (entry.TitleText.Length > 0) (TitleName ?? GetComponent<Toggle>()?.Label)?.UpdateTokenAndRefresh(entry.TitleText);
        GetComponent<Looks>()?.Set(entry.Colour, true);
        if (GetComponent<Button>() is { } button) button.Clicked += entry.Press;
        if (GetComponent<Toggle>() is { } toggle) toggle.Changed += isOn => { if (isOn) Choose(); };
        if (ToolTip != null && entry.ToolTip.Length > 0) Views.Create(entry.ToolTip, ToolTip);
        UpdateDynamicUI();
        if (entry.Shown is { } shown) Log.Guard(shown);
    }

    private void Choose()
    {
        Entry.Press();
        // It opens only after the login: until then it can be pressed again.
        if (!LobbyEntries.Ask(Entry.IsThere, true)) Object.GetComponentInParent<LobbyFooter>()?.OnClickHome();
    }

    /// <summary>Shows the entry's name, or hides it; a card that shows nothing else keeps its name.</summary>
    public void SetNamed(bool named) => TitleName?.Object.SetActive(named || Value is not { Text.Length: > 0 });

    /// <summary>Sets the name of a narrow tile in two lines.</summary>
    protected override void OnRectChanged() => GetComponent<Looks>()?.Set("narrow", Frame.Width is > 0 and < LeastBroad);

    /// <summary>What keeps the entry closed, in a word or two; null when it's open.</summary>
    protected string? Lock => Entry switch
    {
        EventHubUI { LevelLock: { } level } =>
            LanguageManager.Instance.GetText("MODE_UNLOCK", ("NUM", $"{LobbyEntries.Ask(level)}")),
        EventHubUI { Lock: { } text } => LobbyEntries.Ask(text, ""),
        _ => null,
    };

    /// <summary>Whether the card has a lock of its own, which says what keeps the entry closed.</summary>
    protected virtual bool HasLock => false;

    public virtual void UpdateDynamicUI()
    {
        if (Entry.Title != null) TitleName?.UpdateTokenAndRefresh(LobbyEntries.Ask(Entry.Title, Entry.TitleText));
        var left = LobbyEntries.Ask(Entry.SecondsLeft);
        var amount = LobbyEntries.Ask(Entry.Amount, -1);
        var value = Lock is { } closed ? HasLock ? "" : closed
            : Entry.Note != null ? LobbyEntries.Ask(Entry.Note, "")
            : left > 0 ? TimeText(left)
            : amount >= 0 ? Utils.GetLocaleNumber(amount)
            : "";
        // The clock stands only beside a time, not beside a place or a few words.
        Clock?.SetActive(left > 0 && value.Contains(Utils.FormatOneTime(left).Trim(' ', '\u2067', '\u2069')));
        Coin?.SetActive(left <= 0 && amount >= 0);
        if (Icon != null && Entry.Face != null) Icon.Art = LobbyEntries.Ask(Entry.Face, Entry.FeatureSprite)!;
        if (Value != null) Value.Text = value;
        if (RankText != null) RankText.Text = LobbyEntries.Ask((Entry as EventHubUI)?.RankText, "");
        RankLayer?.SetActive(RankText is { Text.Length: > 0 });
        Badge?.SetRedCount(LobbyEntries.Ask(Entry.Badge),
            LobbyEntries.Ask(Entry.CanShowRedDot) && (IsListed || LobbyNotificationController.Instance.HasDot(Entry)));
        ButtonAnimator?.SetFlag("Animate", redCount > 0);
        RewardGlow?.SetActive(LobbyEntries.Ask(Entry.Shines));
        var sale = LobbyEntries.Ask(Entry.Sale);
        Sale?.SetActive(sale > 0);
        if (SaleText != null) SaleText.Text = $"−{sale}%";
        var progress = LobbyEntries.Ask(Entry.GetCardProgress);
        foreach (var step in ProgressionLayer) step.SetActive(progress != null);
        if (progress == null) return;
        SetMilestoneProgress(progress.Part);
        if (Next != null) Next.Text = $"{progress.Next}";
        ShowProgress(progress);
    }

    /// <summary>Shows what there is to say of the progress besides the bar.</summary>
    protected virtual void ShowProgress(EventMileStoneMetaForView progress) { }

    /// <summary>Lets the bar run from where the player last saw it, as soon as that can be seen.</summary>
    private void SetMilestoneProgress(float part)
    {
        if (Bar == null || part == shown_) return;
        if (shown_ == null) Bar.Value = oldProgress_.Value.TryGetValue(Entry.Name, out var old) ? old <= part ? old : 0 : part;
        if (PopupController.Instance.IsAnyPopupActive() && !IsListed) return;
        shown_ = oldProgress_.Value[Entry.Name] = part;
        if (Bar.Value != part) Bar.Run(part, ProgressTime);
    }

    /// <summary>The time that is left, as "2d 4h", "11h" or "59s": the second unit only when there is any of it.</summary>
    internal static string TimeText(long seconds)
    {
        var text = Utils.FormatTwoTime(seconds).Trim();
        return text.TrimEnd('\u2069').Split(' ') is [_, ['0', not (>= '0' and <= '9'), ..]] ? Utils.FormatOneTime(seconds).Trim() : text;
    }
}

/// <summary>The cards of one place, each a copy of its template.</summary>
public sealed class LobbyCards : Component
{
    private const float Beat = .5f;

    [Bound(Optional = true)] private LobbyCard? Card = null;
    /// <summary>The card of an entry that has the place to itself.</summary>
    [Bound(Optional = true)] private LobbyCard? Single = null;
    private readonly List<LobbyCard> cards_ = [];
    private readonly List<SceneObject> objects_ = [];
    private List<LobbyEntry> entries_ = [];

    public LobbyPlace Place { get; set; }
    public int Count => entries_.Count;
    public IReadOnlyList<SceneObject> Objects => objects_;

    protected override void OnEnabled() => Schedule(Refresh, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    /// <summary>Shows entries. Cards keep their places until one comes or goes: two events that end together would change places all the time.</summary>
    /// <returns>Whether it shows other entries than before.</returns>
    public bool Show(List<LobbyEntry> entries)
    {
        if (entries_.ToHashSet().SetEquals(entries)) return false;
        entries_ = entries;
        foreach (var view in objects_)
        {
            // It stays until the end of the frame, and the new ones would make room for it.
            view.SetActive(false);
            view.Destroy();
        }
        objects_.Clear();
        cards_.Clear();
        foreach (var entry in entries)
        {
            var view = entry.View.Length > 0
                ? Views.Create(entry.View, Object)
                : Views.Copy(entries.Count == 1 && Single != null ? Single : Card!, Object).Object;
            objects_.Add(view);
            if (view.GetComponent<LobbyCard>() is not { } card) continue;
            card.Show(entry);
            cards_.Add(card);
        }
        return true;
    }

    /// <summary>Shows the cards' names, or hides them when there is no room.</summary>
    public void SetNamed(bool named)
    {
        foreach (var card in cards_) card.SetNamed(named);
    }

    private void Refresh()
    {
        // What has gone meanwhile has nothing to say: after a sign-out its feature knows nothing any more.
        foreach (var card in cards_)
            if (LobbyEntries.Ask(card.Entry.IsThere)) card.UpdateDynamicUI();
    }
}
