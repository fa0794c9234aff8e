/*
 * Keeps the charm button beside the board in step with LuckyCharmController, which holds the
 * counts and the flags of what is still to be shown. The button looks at the controller every half
 * second: it shows or hides itself, hands the count to the indicator, and then takes at most one
 * pending effect. A charm that begins to work opens the gratification popup; when that closes, the
 * controller tells the button, which counts the used charm down. Answers to a purchase and nudges
 * come as news between the beats. The indicator draws whatever count it is given, and must have
 * that count before it lights up new bars.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The charm beside the board. One that begins to work flies over the board; it never stops the game.</summary>
public sealed class LuckyCharmInGameBtn : Component
{
    private const float Beat = .5f;

    [Bound] private Button CharmButton = null!;
    [Bound] private LuckyCharmCountIndicator luckyCharmCountIndicator = null!;

    private ComponentHolder table_ = null!;
    private bool isHere_;

    private static LuckyCharmController Charm => LuckyCharmController.Instance;

    protected override void OnStarted()
    {
        table_ = Object.GetComponentInParent<ComponentHolder>()!;
        Follow(Charm.OnNudgeAvailable, ShowNudgeTooltip);
        Follow(Charm.OnPurchaseResponse, HandleApiResponse);
        Follow(Charm.OnGratificationPopupClosed, HandleGratificationPopupClosed);
        // State is polled, as the controller gives no news when a table's data arrives or the
        // bundle is there; an effect may thus come up to half a second late.
        Schedule(RefreshButton, Beat, Beat);
    }

    private static void Count(string phylum) =>
        TW.StatsController.CountV2("button", 1, "lucky_charm_ingame", phylum, "", "", GameController.Instance.Game?.InstanceId ?? "");

    /// <summary>
    /// Runs on each beat, so whatever happens once depends on a change of isHere_ or on a flag that
    /// the controller clears when it's read.
    /// </summary>
    private void RefreshButton()
    {
        // The pattern also fails when there is no game at all. Joining a room clears the
        // controller's state, so the button goes until the new table has told of the charms.
        var isHere = Charm.InGameDataReceived && Charm.IsLuckyCharmBundleDownloaded()
            && GameController.Instance is { Game.IsOfflineGame: false } games && games.IsActive();
        CharmButton.Object.SetActive(isHere);
        if (isHere && !isHere_)
        {
            Count("show");
            luckyCharmCountIndicator.Init();
        }
        isHere_ = isHere;
        // Leaves before any flag is consumed, so an effect that falls due while the button is
        // hidden is kept until it's back.
        if (!isHere) return;
        table_.InGameHudComponent.Layout.PlaceBesideAdvice(CharmButton.Frame, 1);
        luckyCharmCountIndicator.UpdateCharmState(Charm.ShownCounter);
        // A refill is seen to its end first.
        if (PopupController.Instance.IsActive(POPUPS.LUCKY_CHARM_INGAME_POPUP)) return;
        // The second flag is read only on a beat without a gratification; otherwise it waits for a
        // later one. Reading it clears it even when charms are left and nothing is shown.
        if (Charm.ConsumePendingGratification()) Charm.ShowGratificationPopup(CharmButton.Frame, table_.boardComponent.Frame);
        else if (Charm.ConsumeStartEffectsPending() && Charm is { ShownCounter: < 1, IsWorking: false }) ShowInactiveEffects();
    }

    /// <summary>Counts the charms down when one has been seen to work.</summary>
    private void HandleGratificationPopupClosed(bool isGameJoin)
    {
        // Consuming the flag also makes ShownCounter fall to LuckCounter, so later beats no longer
        // add the used charm.
        if (Charm.ConsumePendingDeductAnim()) luckyCharmCountIndicator.DeductOneCharm(Charm.LuckCounter);
        // CanShowFtueTooltip marks the tooltip as shown, so it's asked last: a charm that works in
        // the middle of a game doesn't use it up.
        if (Charm.ConsumptionType == LuckyCharmConsumptionType.OncePerEvent && Charm.LuckCounter < 1) ShowInactiveEffects();
        else if (isGameJoin && Charm.CanShowFtueTooltip()) ShowTooltip(Charm.WhatItDoes);
    }

    private void ShowInactiveEffects()
    {
        luckyCharmCountIndicator.DoIconBreathAnimation(Charm.ConsumptionType == LuckyCharmConsumptionType.OncePerGame ? -1 : Charm.MaxDeactivatedBreatheEffect);
        ShowNudgeTooltip();
    }

    private void ShowNudgeTooltip() => ShowTooltip("LUCKY_CHARM_EMPTY_TOKEN");

    private void ShowTooltip(string token)
    {
        // Whoever plays their first games has enough to learn.
        if (!CharmButton.Object.ActiveSelf || LobbyAutoShowScheduler.IsNewcomer) return;
        TW.StatsController.CountV2("popup", 1, "hide", "lucky_charm_tooltip");
        TW.StatsController.CountV2("popup", 1, "show", "lucky_charm_tooltip");
        table_.InGameHudComponent.MentionBetweenTurns(CharmButton.Object, token);
    }

    private void HandleApiResponse(bool success)
    {
        // A timeout also arrives here as a failure, and a late success may still follow it; the
        // controller has stored the new count before it tells.
        if (!success) return;
        // Must come first: HandleActivate lights as many bars as this call has stored.
        luckyCharmCountIndicator.UpdateCharmState(Charm.ShownCounter);
        luckyCharmCountIndicator.HandleActivate();
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("open");
        ActionShowPopup.Create(POPUPS.LUCKY_CHARM_INGAME_POPUP).RunAction();
    }
}

/// <summary>The charm with a bar for each that is left.</summary>
public sealed class LuckyCharmCountIndicator : Component
{
    private const float Breath = 2, PeakScale = 1.3f, logoBgScaleRatio = 1.4f, DeductionTime = .5f, FirstBar = .2f, BetweenBars = .14f;

    [Bound] private Picture logoImage = null!, logoImageBg = null!;
    [Bound] private Looks[] indicatorImage = [];
    /// <summary>The parts of the bars that take pictures from the server's bundle; without a bundle they stay empty.</summary>
    [Bound] private Picture[] indicatorBar = [], indicatorBorder = [], deductImageBg = [], deductImage = [];
    [Bound(Optional = true)] private SceneObject? inActiveObject = null;
    [Bound(Optional = true)] private Label? inActiveText = null;
    /// <summary>
    /// The count last drawn, not the controller's; -1 until the first update.
    /// </summary>
    private int _charmCount = -1;
    private bool isOff_;
    private Tween? _breathTween;

    /// <summary>Dresses the bars in the looks that the server has chosen.</summary>
    public void Init()
    {
        LuckyCharmController.Instance.RequestSprite("logoSprite", this, logoImage);
        LuckyCharmController.Instance.RequestSprite("progressBarSprite", this, indicatorBar);
        LuckyCharmController.Instance.RequestSprite("progressLineSprite", this, indicatorBorder);
        LuckyCharmController.Instance.RequestSprite("progressBarGlowSprite", this, deductImageBg);
        LuckyCharmController.Instance.RequestSprite("redProgressBarSprite", this, deductImage);
    }

    protected override void OnDestroyed() => AssetBundleRequestController.NullableInstance?.ReleaseOwner(this);

    public void UpdateCharmState(int charmCount)
    {
        // With the last charm used for a whole game the count is 0, yet the charm stays lit while
        // it works.
        var isOff = charmCount < 1 && !LuckyCharmController.Instance.IsWorking;
        // New ones light up one after another meanwhile.
        if ((charmCount, isOff) == (_charmCount, isOff_) && logoImage.Greyscale == (logoImage.Image != null && isOff)) return;
        (_charmCount, isOff_) = (charmCount, isOff);
        // The game's own art has a picture for each state; a picture from the bundle is greyed
        // instead. If that picture arrives after the count was drawn, the check of Greyscale above
        // lets the next update through.
        if (logoImage.Image == null) logoImage.Art = isOff ? "Art/charm-off" : "Art/charm";
        logoImage.Greyscale = logoImage.Image != null && isOff;
        for (var i = 0; i < indicatorImage.Length; i++) indicatorImage[i].Set("selected", i < charmCount);
        inActiveObject?.SetActive(isOff);
        inActiveText?.UpdateTokenAndRefresh(LuckyCharmController.Instance.ConsumptionType == LuckyCharmConsumptionType.OncePerGame
            ? "INACTIVE_CAPS_TOKEN"
            : "REFILL_CAPS_TOKEN");
        if (charmCount > 0) StopBreathing();
    }

    /// <param name="left">The number of charms that are left.</param>
    public void DeductOneCharm(int left)
    {
        // Bars count from 0, so the number left is also the index of the bar that goes: with 3
        // shown and 2 left, it's bar 2, the third. More charms than bars mark none.
        if (left >= 0 && left < indicatorImage.Length) indicatorImage[left].Set("lost", true);
        Schedule(() =>
        {
            foreach (var bar in indicatorImage) bar.Set("lost", false);
            UpdateCharmState(left);
        }, DeductionTime);
    }

    /// <summary>Lights up new charms in turn.</summary>
    public void HandleActivate()
    {
        StopBreathing();
        UiAnimations.PlayPunchScaleAnimation(logoImage.Frame);
        // Bar i lights after .2 + i * .14 seconds: the first at .2, the third at .48. The callback
        // holds its own bar, as i has moved on by the time it runs.
        for (var i = 0; i < _charmCount && i < indicatorImage.Length; i++)
        {
            var bar = indicatorImage[i];
            bar.Set("selected", false);
            Schedule(() => bar.Set("selected", true), FirstBar + i * BetweenBars);
        }
    }

    public void DoIconBreathAnimation(int maxCycles)
    {
        // A breath that is under way isn't started again. The count tested is the last one drawn,
        // so UpdateCharmState has to come before.
        if (maxCycles == 0 || _breathTween is { IsDone: false } || _charmCount > 0 || !IsRunning) return;
        _breathTween = UiAnimations.PlayBreathingWithGlow(logoImage.Frame, logoImageBg, PeakScale, logoBgScaleRatio, .6f * Breath, .4f * Breath, maxCycles);
    }

    private void StopBreathing() => UiAnimations.StopBreathingWithGlow(_breathTween, logoImage.Frame, logoImageBg, Vector2.One, logoBgScaleRatio);

    protected override void OnDisabled() => StopBreathing();
}
