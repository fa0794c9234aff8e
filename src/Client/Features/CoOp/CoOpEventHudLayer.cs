namespace Duzu;

/// <summary>The top of the event's popup: its name, the way back, and how it works.</summary>
public sealed class CoOpEventHudLayer : Component
{
    [Bound] private Label TitleText = null!;
    private Action OnBackPressed = static () => { };

    public void Init(string titleToken, Action onBackPressed)
    {
        OnBackPressed = onBackPressed;
        TitleText.UpdateTokenAndRefresh(titleToken);
    }

    private void OnBackButtonClicked()
    {
        OnBackPressed();
        Count("hide");
    }

    private void OnInfoButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.CO_OP_INFO_POPUP).RunAction();
        Count("show");
    }

    private static void Count(string what) => TW.StatsController.CountV2("popup", 1, "info", what, "CoOpEvent", "", CoOpController.Instance.GetEventId());
}

/// <summary>How much of the event's currency the player has for the wheel.</summary>
public sealed class CoOpEventCurrencyWalletHud : Component
{
    [Bound] private Label CurrencyLabel = null!;
    [Bound] private Picture CurrencyIcon = null!;

    public void Init(string currencyIcon, string currencyBalance)
    {
        CurrencyIcon.Art = currencyIcon;
        SetCurrency(currencyBalance);
    }

    public void SetCurrency(string val) => CurrencyLabel.Text = val;
}
