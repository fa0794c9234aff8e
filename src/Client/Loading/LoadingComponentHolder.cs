using System.Collections;

namespace Duzu;

/// <summary>What the loading scene offers to steps. Its object is tagged "loadingComponentHolder".</summary>
public partial class LoadingComponentHolder : Component
{
    private const string ExperimentHolderName = "NewLoginButton";

    [Bound] private LoginButtonHolderComponent loginButtonHolderComponent = null!;
    [Bound(Optional = true)] private LoginButtonHolderComponent? experimentLoginButtonHolder = null;
    [Bound(Optional = true)] private SceneObject? consentPopup = null;

    public LoadingSceneComponent LoadingComp => GetComponent<LoadingSceneComponent>()!;

    protected override void OnCreated()
    {
        loginButtonHolderComponent.Object.SetActive(false);
        ExperimentHolder()?.Object.SetActive(false);
    }

    protected override void OnStarted() => StartRoutine(Begin());

    private static IEnumerator Begin()
    {
        yield return Wait.EndOfFrame;
        UpdateLoginProgressAction.Create(.1f).RunAction();
    }

    /// <summary>The standard buttons, or the experiment's for players who are in it.</summary>
    public LoginButtonHolderComponent GetLoginButtonHolderComponent()
    {
        var experiment = ExperimentHolder();
        if (ShouldUseExperimentLoginButton() && experiment != null)
        {
            loginButtonHolderComponent.Object.SetActive(false);
            return experiment;
        }
        experiment?.Object.SetActive(false);
        return loginButtonHolderComponent;
    }

    public void SendSupportEmail() => Utils.SendSupportEmail();

    public static bool ShouldUseExperimentLoginButton() => DuzuCache.LoginAccountExperimentVariant > 1;

    private LoginButtonHolderComponent? ExperimentHolder() => experimentLoginButtonHolder ??=
        Stage.Scenes.FindComponents<LoginButtonHolderComponent>(true).FirstOrDefault(h => h.Object.Name == ExperimentHolderName);

    /// <summary>False when the scene has no consent layer.</summary>
    public bool ShowConsent()
    {
        consentPopup?.SetActive(true);
        return consentPopup != null;
    }
}
