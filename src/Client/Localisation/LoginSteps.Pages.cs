/*
 * When the login has settled, passes the answer's page configuration on for checking and download.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool PagesOfTexts = Settled.Add(answer =>
        DynamicLqController.Instance.checkAndDownloadLqPages(answer.user.DynamicLqPageConfig));
}
