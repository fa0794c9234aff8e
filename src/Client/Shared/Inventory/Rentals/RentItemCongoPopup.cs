/*
 * Shows one lent thing with the time it has left, and lets the player equip it or go on to the
 * inventory. The static Show methods are coroutines: the one for a reward hands its loans to the
 * other, which creates the popup, calls Init, shows it and waits until it's no longer active. Init
 * must come before OnPopupEnable, which reads card_ and starts a tick each second. Away from the
 * lobby the popup also hides by itself after TimeInGames.
 */
using System.Collections;

namespace Duzu;

/// <summary>Shows a thing that is the player's for a while: it's seen in play, with the time that is left.</summary>
public sealed class RentItemCongoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float TimeInGames = 8;
    /// <summary>The trail that players get to know trails by.</summary>
    private const string FirstTrail = "1";

    [Bound] private ItemPreviewComponent Large = null!;
    [Bound] private Label Title = null!, assetsText = null!, BodyText = null!;
    [Bound] private RentDurationView rentDurationView = null!;
    [Bound] private Button EquipButton = null!;
    private InventoryCardInfo card_ = null!;
    private bool isOnTheWay_;
    private long secondsLeft_;

    /// <summary>Fills the popup.</summary>
    /// <param name="title">The reason why the player has it; empty for nothing special.</param>
    public void Init(string assetType, string assetId, bool isFreeItem, string title = "")
    {
        Title.UpdateTokenAndRefresh(title.Length > 0 ? title : "RENTALS_CONGO_TITLE");
        card_ = InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(assetType), assetId)!;
        assetsText.UpdateTokenAndRefresh(card_.Item.Title);
        BodyText.UpdateTokenAndRefresh(card_.type == InventoryCardType.TRAIL ? "ACCESS_NOW_PAWN_INV"
            : isFreeItem ? "RENTALS_CONGO_POPUP_1"
            : "RENTALS_CONGO_POPUP");
        // Emoji packs get no button here, and neither does a thing that is EQUIPPED already.
        EquipButton.Object.SetActive(card_ is { state: InventoryCardState.RENTED, type: not InventoryCardType.EMOJIPACK });
    }

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "ltv_rental_congratulations", card_.Kind, card_.assetId);
        Large.Play(new(card_.Kind, card_.assetId));
        (isOnTheWay_, secondsLeft_) = (false, 0);
        // The first trail is put to use without a tap, but only while it's RENTED, so that one
        // already EQUIPPED doesn't go through OnEquipClicked again.
        if (card_ is { type: InventoryCardType.TRAIL, assetId: FirstTrail, state: InventoryCardState.RENTED }) Log.Watch(UseAtOnce());
        CancelAll();
        Schedule(ShowTime, 0, 1);
        // A game doesn't wait.
        if (!SceneController.Instance.IsLobbyLoaded()) Schedule(Hide, TimeInGames);
    }

    private async Task UseAtOnce()
    {
        await InventoryController.Instance.OnEquipClicked(EquipButton, card_);
        // The button goes only when the trail is in use now; otherwise it stays for another try.
        EquipButton.Object.SetActive(!IsInUse);
    }

    /// <summary>
    /// Looks the card up anew, since card_ was fetched in Init, before the equipping.
    /// </summary>
    private bool IsInUse => InventoryController.Instance.GetInventoryCardInfo(card_.type, card_.assetId) is { state: InventoryCardState.EQUIPPED };

    public void OnPopupDisable()
    {
        Large.Stop();
        if (!isOnTheWay_) TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "close");
    }

    private void ShowTime()
    {
        var before = secondsLeft_;
        secondsLeft_ = RentItemController.Instance.SecondsLeft(card_.Kind, card_.assetId);
        rentDurationView.Init(1000 * secondsLeft_);
        // Closes only on the step from some time to none, such as 1 to 0. OnPopupEnable starts
        // from 0, so a thing without a running loan leaves the popup open.
        if (before > 0 && secondsLeft_ == 0) Hide();
    }

    private async Task OnEquip(Button button)
    {
        await InventoryController.Instance.OnEquipClicked(button, card_);
        if (IsInUse) Hide();
    }

    private void CheckOutButton()
    {
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "inventory");
        // Must be set before Hide, so that OnPopupDisable doesn't count this way out as a close
        // too.
        isOnTheWay_ = true;
        Hide();
        ActionShowInventoryPopup.Create(card_.type, InventoryAssetCategory.OWNED).RunAction();
    }

    /// <summary>Shows the things that a reward lends, one after the other.</summary>
    public static IEnumerator Show(DuzuRewards granted)
    {
        foreach (var (kind, loans) in granted.rentAssets ?? [])
            foreach (var loan in loans.assetsRented)
            {
                // Among other rewards a loan had a card of its own, but nobody looks for a trail.
                if (!granted.IsLoan && !granted.IsSeen && kind != "trail") continue;
                yield return Show(kind, loan.assetId, granted.title);
            }
    }

    internal static IEnumerator Show(string kind, string id, string title)
    {
        // Things without asset info end here, before Init, which takes it for granted that there
        // is a card.
        if (InventoryController.Instance.GetAssetInfo(kind, id) == null
            || PopupController.Instance.CreateAndGetPopup(POPUPS.RENT_ITEM_CONGO_POPUP) is not { } popup)
            yield break;
        popup.GetComponent<RentItemCongoPopup>()!.Init(kind, id, isFreeItem: false, title);
        PopupController.Instance.ShowPopup(popup);
        yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
    }
}
