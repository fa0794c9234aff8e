namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool PagesOfTexts = ServerHandOver.Add(ServerHandOverStep.DynamicLqController, answer =>
        DynamicLqController.Instance.checkAndDownloadLqPages(answer.user.DynamicLqPageConfig));
}
