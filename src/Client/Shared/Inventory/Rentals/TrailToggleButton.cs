/*
 * Drives a switch that equips a rented trail and, when turned off, equips another trail in its
 * place. UpdateAvailabilityState picks the trail and redraws the controls from its state; it runs
 * on enabling, on inventory updates and after an equip request. A tap goes through OnToggleChanged
 * to Equip, while UpdateTimer refreshes the remaining time between redraws. These methods share
 * trail_, which a refresh replaces, so it has to be refreshed before the state properties are
 * read. A tutorial is laid over the popup until it has been seen once.
 */
using System.Collections;

namespace Duzu;

/// <summary>Puts the borrowed trail behind the player's pawns, and takes it away. Without one it shows what could be borrowed.</summary>
public sealed class TrailToggleButton : Component
{
    private const string TRAIL_FTUE_RESOURCE_PATH = "Ftue/TrailInvFtueFlow";
    /// <summary>The trail that newcomers are shown, whatever they have borrowed.</summary>
    private const string FirstTrail = "1";
    private const float scaleUp = 1.1f, PulseTime = .17f;

    [Bound] private Toggle toggle = null!;
    [Bound] private Label TrailName = null!, timerLabel = null!;
    [Bound] private SceneObject timerLayer = null!;
    [Bound] private Picture TrailIcon = null!;
    [Bound] private Button previewButton = null!;
    private InventoryCardInfo? trail_;
    private TrailInvFtueFlow? trailFtueFlow_;

    private string assetId_ => trail_?.assetId ?? "";

    /// <summary>Whether the player has a trail to switch.</summary>
    private bool HasRentalAccessToAsset => trail_ is { state: InventoryCardState.RENTED or InventoryCardState.EQUIPPED };

    /// <summary>
    /// Narrower than HasRentalAccessToAsset: a RENTED trail can be switched but shows as off, an
    /// EQUIPPED one shows as on.
    /// </summary>
    private bool IsValidEquipedAssetId => trail_ is { state: InventoryCardState.EQUIPPED };

    protected override void OnCreated() => toggle.Changed += OnToggleChanged;

    protected override void OnEnabled()
    {
        Follow(InventoryController.Instance.OnInventoryUpdate, UpdateAvailabilityState);
        UpdateAvailabilityState();
        Schedule(UpdateTimer, 1, 1);
        // Comes after the refresh above, because the check reads the trail_ that it has just
        // chosen.
        if (HasRentalAccessToAsset && !DuzuCache.trailToggleFtueSeen) StartRoutine(ShowTrailFtueNextFrame());
    }

    protected override void OnDisabled()
    {
        CancelAll();
        // The tutorial hangs under the popup and not under this button, so it has to be destroyed
        // by hand. It may be gone already, since a tap on it destroys it.
        if (trailFtueFlow_.Exists()) trailFtueFlow_.Object.Destroy();
        trailFtueFlow_ = null;
    }

    /// <summary>Finds the trail that is borrowed, or else one that could be.</summary>
    private void RefreshTrailData() =>
        trail_ = RentItemController.GetBestRentalAssetDurationAndID(InventoryCardType.TRAIL)
            ?? RentItemController.Rentable.FirstOrDefault(card => card.type == InventoryCardType.TRAIL);

    private void UpdateAvailabilityState()
    {
        RefreshTrailData();
        Object.SetActive(trail_ != null);
        if (trail_ == null) return;
        TrailIcon.Art = Art.Pictures.Named(trail_.Picture)!;
        toggle.Interactable = HasRentalAccessToAsset;
        // Set silently, so that drawing the state doesn't run OnToggleChanged and send another
        // equip request.
        toggle.SetSilently(IsValidEquipedAssetId);
        timerLayer.SetActive(HasRentalAccessToAsset);
        if (HasRentalAccessToAsset) TrailName.UpdateTokenAndRefresh(trail_.Item.Title);
        else TrailName.UpdateTokenAndRefresh("TRAIL_SWITCH_INFO");
        UpdateTimer();
    }

    private void UpdateTimer()
    {
        if (!HasRentalAccessToAsset) return;
        var left = RentItemController.Instance.SecondsLeft(trail_!.Kind, assetId_);
        timerLabel.Text = LobbyCard.TimeText(left);
        // When the time reaches 0 the inventory is asked to put its cards in order again, as the
        // loan is over.
        if (left == 0) InventoryController.Instance.RearrangeOrders();
    }

    private void OnToggleChanged(bool isOn)
    {
        SoundManager.Instance.PlayClickSound();
        // Jumps to 1.1 times the size, then shrinks back to 1 within PulseTime.
        toggle.Frame.Scale = new(scaleUp);
        toggle.Frame.Scale(1, PulseTime);
        Log.Watch(Equip(isOn));
    }

    private async Task Equip(bool isOn)
    {
        TW.StatsController.CountV2("popup", 1, "trail_visible", assetId_, isOn ? "equip" : "unequip");
        var inventory = InventoryController.Instance;
        // Off means equipping something else: the trail from PrevInventoryAsset, or "default" when
        // that is null or empty. If no card is found for that id, a copy of trail_ stands in, with
        // the id changed, no view name and level 1.
        var own = inventory.PrevInventoryAsset.trail is { Length: > 0 } id ? id : "default";
        // Not every list has the default, which everybody owns.
        await inventory.OnEquipClicked(previewButton, isOn ? trail_! : inventory.GetInventoryCardInfo(InventoryCardType.TRAIL, own)
            ?? trail_! with { assetId = own, Item = trail_.Item with { viewName = "" }, Level = 1 });
        // Also when the server didn't want it.
        UpdateAvailabilityState();
    }

    private void OnCardClick() => ShowPreview(assetId_);
    private void LockedOnCardClick() => ShowPreview(FirstTrail);

    private static void ShowPreview(string trailId)
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowAssetPreviewPopup.Create(InventoryCardType.TRAIL, trailId).RunAction();
    }

    private IEnumerator ShowTrailFtueNextFrame()
    {
        yield return null;
        if (!trailFtueFlow_.Exists())
            trailFtueFlow_ = Views.Create<TrailInvFtueFlow>(TRAIL_FTUE_RESOURCE_PATH, Object.GetComponentInParent<PopupComponent>()!.Object);
        // TryShow does nothing if the tutorial was seen or is up. The lit place lies on this
        // button, but a tap there opens the preview of FirstTrail and leaves the switch as it was.
        trailFtueFlow_.TryShow(Frame, LockedOnCardClick);
    }
}
