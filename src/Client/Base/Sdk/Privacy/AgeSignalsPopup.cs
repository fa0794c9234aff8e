namespace Duzu;

public static partial class POPUPS
{
    public static readonly int AGE_SIGNAL_POPUP = Add("Popups/Common/AgeSignalsPopup");
}

/// <summary>Tells why the player can't play yet, and has nothing else but the way out.</summary>
public sealed class AgeSignalsPopup : PopupBase
{
    /// <summary>The tokens of the popup's texts.</summary>
    /// <param name="SubHeaderText">In short.</param>
    /// <param name="BodyText1">What that means.</param>
    /// <param name="BodyText2">What the player can do.</param>
    /// <param name="BodyText3">What comes after that; may be empty.</param>
    /// <param name="CanShowLoader">An answer is still to come.</param>
    public sealed record InitParams(string SubHeaderText, string BodyText1, string BodyText2, string BodyText3 = "", bool CanShowLoader = false);

    [Bound] private Label subHeaderText = null!, bodyText1 = null!, bodyText2 = null!, bodyText3 = null!;
    [Bound] private SceneObject loaderObject = null!;

    public void Init(InitParams shown)
    {
        loaderObject.SetActive(shown.CanShowLoader);
        Show(subHeaderText, shown.SubHeaderText);
        Show(bodyText1, shown.BodyText1);
        Show(bodyText2, shown.BodyText2);
        Show(bodyText3, shown.BodyText3);
    }

    private static void Show(Label text, string token)
    {
        text.Object.SetActive(token.Length > 0);
        if (token.Length > 0) text.UpdateTokenAndRefresh(token);
    }

    private void OnExit() => SceneController.Instance.QuitApplication();
}
