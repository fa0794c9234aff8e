namespace Duzu;

/// <summary>
/// Shows at an online table how long power-ups are free, or a button that offers power play. Now and then it tells of power play those who use power-ups.
/// </summary>
public sealed class PowerPlayInGame : Component
{
    /// <summary>The number of games in which newcomers learn to play, and hear nothing of power play.</summary>
    internal const int GamesBefore = 3;

    [Bound] private SceneObject Pill = null!, RedDot = null!;
    [Bound] private Label TimeText = null!, Rules = null!, Price = null!;
    /// <summary>The offer of power play. It opens where the power-ups do, so that the player can go on playing beside it.</summary>
    [Bound] private Frame Offer = null!, Card = null!;
    [Bound] private SceneObject Cash = null!;
    [Bound] private Button BuyBtn = null!;

    private string match_ = "";
    private long openedAt_;

    private static PowerPlayController Power => PowerPlayController.Instance;
    private static ComponentHolder Table => ActionController.Instance.componentHolder_!;

    protected override void OnEnabled()
    {
        Follow(Power.UpdateInGameBtnImage, Refresh);
        Schedule(Refresh, 0, 1);
    }

    protected override void OnDisabled()
    {
        CancelAll();
    }

    protected override void OnFrame()
    {
        // The table goes before its last frame.
        if (!Offer.Object.ActiveSelf || ActionController.Instance.componentHolder_ == null) return;
        if (Table.PowerupLayer.IsPowerupUiOpen) Close();
        else Table.InGameHudComponent.Layout.PlaceAtOwnSeat(Offer);
    }

    private void Refresh()
    {
        var (game, runs) = (GameController.Instance.Game, Power.IsRewardCollected());
        var me = game is { IsOfflineGame: false, IsGameOver: false, RerollConf.Variant: not (int)PowerupVariant.NO_POWERUP } && game.IsActive()
            ? game.GetMyPlayer() : null;
        Pill.SetActive(me is { PowerUps: not null } && UserController.GetCurrentUser() is { GamesPLayed: > GamesBefore } && Power.IsFeatureFreePowerUpActive());
        if (!Pill.ActiveSelf) Close();
        if (!Pill.ActiveSelf) return;
        if (Offer.Object.ActiveSelf) ShowPrice();
        ShowHideRedot(runs);
        UpdateBtnImage(runs);
        if (match_ != game!.InstanceId)
        {
            match_ = game.InstanceId;
            if (runs) ShowCollectedNudge();
        }
        if (!runs) EnableUncollectedNudeIfEligible(me!);
    }

    private void ShowHideRedot(bool runs) => RedDot.SetActive(!runs && Power.IsPowerPlayShown(VIEW_HELPER_CONSTANTS.GAMEREDDOT));

    private void UpdateBtnImage(bool runs)
    {
        if (runs) TimeText.UpdateTextAndRefresh(LobbyCard.TimeText(Power.GetCurrentTimeLeft()));
        else TimeText.UpdateTokenAndRefresh("POWER_PLAY_TITLE");
    }

    /// <summary>Tells of power play, but only while the player is to roll: then there is time to read.</summary>
    private void EnableUncollectedNudeIfEligible(GamePlayer me)
    {
        if (me is not { IsInDiceRoll: true, AutoPlay: false } || !GameController.Instance.IsMyTurn() || !Power.isPowerPlayEligibleToShow()) return;
        Power.incremeantGamePowerPlayCount();
        ShowUncollectedNudge();
    }

    private void ShowUncollectedNudge() => Tell("POWER_PLAY_NUDGE");

    private void ShowCollectedNudge() => Tell("FREE_POWER_UP_AVAILABLE");

    private void Tell(string token)
    {
        Table.InGameHudComponent.Mention(token, Power.hideNudgeTime, ("TIME", Utils.FormatOneTime(Power.GetBoosterTimer())));
        Utils.PunchScale(Pill, .2f, .5f);
    }

    /// <summary>Opens or closes the offer of power play. While power play runs, it's only explained.</summary>
    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "gamebtn", "powerup_booster", "", "game");
        Power.SavePowerPowerPlayShown(VIEW_HELPER_CONSTANTS.GAMEREDDOT);
        if (Power.IsRewardCollected()) ShowCollectedNudge();
        else if (Offer.Object.ActiveSelf) Close();
        else
        {
            Power.UpdateSubHeaderText(Rules, "POWER_PLAY_NUDGE");
            ShowPrice();
            Table.PowerupLayer.ToggleReset();
            Offer.Object.SetActive(true);
            openedAt_ = Utils.SecondsNow();
            TW.StatsController.CountV2("popup", 1, "show", PowerPlayController.Phylum, $"{Power.GetFreePowerUpPrice}", "game");
            Table.InGameHudComponent.Layout.PlaceAtOwnSeat(Offer);
            Card.Scale = new(.8f);
            Card.Scale(1, .2f).Ease(Ease.OutBack);
        }
    }

    private void ShowPrice()
    {
        Cash.SetActive(Power.IsFreePowerUpPaid);
        if (Power.IsFreePowerUpPaid) Price.UpdateTextAndRefresh(Utils.GetLocaleNumber(Power.GetFreePowerUpPrice));
        else Price.UpdateTokenAndRefresh("FREE_TOKEN");
    }

    private async Task OnBuy()
    {
        await Power.BuyActivateRewards(BuyBtn);
        if (Power.IsRewardCollected()) Close();
    }

    private void Close()
    {
        if (!Offer.Object.ActiveSelf) return;
        Offer.Object.SetActive(false);
        TW.StatsController.CountV2("popup", 0, "hide", PowerPlayController.Phylum, $"{Utils.SecondsNow() - openedAt_}", "game");
    }
}
