/*
 * Hooks the max-plus-N bets into the login: one callback extends the request, one reads the
 * answer.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool AskForMaxPlusN = ExtendedParams.Add(form => MaxPlusNBetController.Instance.AddExtendedLoginParams(form));
    public static readonly bool MaxPlusN = Extended.Add(answer => MaxPlusNBetController.Instance.InitialiseData(answer.dataNode));
}
