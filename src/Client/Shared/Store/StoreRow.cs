using System.Numerics;

namespace Duzu;

internal static class SaleConstant
{
    private const int DEFAULT_THRESHOLD_SALE_TIME = 3600;
    /// <summary>Seconds before the end of a sale from which on its clock stands out.</summary>
    public static int WarningTime => StoreController.EligibleOfferMeta?.EndTimeWarningValue ?? DEFAULT_THRESHOLD_SALE_TIME;
}

/// <summary>One row of the store's page: a heading, some cards, or a section's own view.</summary>
public sealed class StoreRow : Component
{
    private const float PulseSize = 1.2f, PulseTime = .6f;

    [Bound] private SceneObject Heading = null!, Clock = null!, RulesButton = null!, Note = null!;
    [Bound] private Label SectionName = null!, TimeLeft = null!, NoteText = null!;
    [Bound] private Row Cards = null!;
    /// <summary>The cards of each kind, as many as were ever needed here.</summary>
    private readonly Dictionary<string, List<ItemCard>> cardsByView_ = [];
    private List<ItemCard> cards_ = [];
    private int columns_ = 1;
    private StoreSection? section_;
    private SceneObject? view_;
    private Tween? pulse_;

    public void ShowHeading(StoreSection section)
    {
        Turn(heading: true, cards: false);
        SectionName.UpdateTokenAndRefresh(section.Token);
        RulesButton.SetActive(section.Rules != null);
        var note = section.Note?.Invoke() ?? "";
        Note.SetActive(note.Length > 0);
        if (note.Length > 0) NoteText.UpdateTokenAndRefresh(note);
        section_ = section;
        CancelAll();
        Schedule(UpdateSaleTimerLayer, 0, 1);
        UpdateSaleTimerLayer();
    }

    protected override void OnDisabled() => SetPulse(false);

    private void OnRules()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("popup", 1, section_!.Name == "fragments" ? "fragment_info_popup" : section_.Name + "_info_popup", "open");
        ActionShowGenericPopup.Create(section_.Token, section_.Rules!(), primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private void UpdateSaleTimerLayer()
    {
        var left = section_?.SecondsLeft?.Invoke() ?? 0;
        Clock.SetActive(left > 0);
        if (left > 0) TimeLeft.Text = LobbyCard.TimeText(left);
        SetPulse(left > 0 && left < SaleConstant.WarningTime);
    }

    private void SetPulse(bool isOn)
    {
        if (isOn == (pulse_ != null)) return;
        pulse_?.Kill();
        pulse_ = isOn ? UiAnimations.PlayPunchScaleAnimation(Clock.Frame, PulseSize, PulseTime, 0, PulseTime, Ease.OutCubic, Ease.InCubic, loop: true) : null;
        Clock.GetComponent<Animator>()!.Play(isOn ? "ColorSwap" : "Rest");
        if (!isOn) Clock.Frame.Scale = Vector2.One;
    }

    /// <param name="view">The view of an <see cref="ItemCard"/>.</param>
    /// <param name="goods">At most as many as there are columns.</param>
    /// <param name="columns">The columns of the whole list.</param>
    /// <param name="recommended">The pack that stands out.</param>
    public void ShowCards(string view, IReadOnlyList<StoreFeatureCardData> goods, int columns, string recommended)
    {
        Turn(heading: false, cards: true);
        foreach (var card in cards_) card.Object.SetActive(false);
        if (!cardsByView_.TryGetValue(view, out cards_!)) cardsByView_[view] = cards_ = [];
        while (cards_.Count < columns) cards_.Add(Views.Create(view, Cards.Object).GetComponent<ItemCard>()!);
        Views.ShowEach(goods, cards_, (thing, card) => card.Init(thing));
        columns_ = columns;
        OnRectChanged();
        EnableShimmer(recommended);
    }

    public void EnableShimmer(string pack)
    {
        foreach (var card in cards_.OfType<BuyPopupCardnew>()) card.EnableShimmer(card.Object.ActiveSelf && pack.Length > 0 && card.PackageId == pack);
    }

    protected override void OnRectChanged()
    {
        foreach (var card in cards_) card.Frame.Width = (Frame.Width - Cards.Spacing * (columns_ - 1)) / columns_;
    }

    /// <summary>Shows a view that belongs to the store, and is only lent to the row in which it's seen.</summary>
    public void ShowView(SceneObject view)
    {
        Turn(heading: false, cards: false);
        view_ = view;
        view.SetParent(Object, false);
        view.SetActive(true);
    }

    private void Turn(bool heading, bool cards)
    {
        // Another row may have it by now.
        if (view_?.Parent == Object) view_.SetActive(false);
        Heading.SetActive(heading);
        Cards.Object.SetActive(cards);
    }
}
