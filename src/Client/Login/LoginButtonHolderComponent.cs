namespace Duzu;

/// <summary>The ways to sign in, and the bar while a login runs.</summary>
public partial class LoginButtonHolderComponent : Component
{
    public LoadingBar LoadingBar = null!;
    public SceneObject guestLoginButton = null!;

    protected override void OnCreated() => HideLoading();

    public void Show()
    {
        Object.SetActive(true);
        HideLoading();
        guestLoginButton.SetActive(true);
    }

    public void HideLoginButtons() => guestLoginButton.SetActive(false);
    public void ShowLoading() => LoadingBar.TurnOnGO(true);
    public void HideLoading() => LoadingBar.TurnOnGO(false);
    public void UpdateLoadingPercentage(float percentageToAdd) => LoadingBar.UpdateLoadingPercentage(percentageToAdd);
}
