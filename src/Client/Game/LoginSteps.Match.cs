/*
 * Registers two login steps for MaxPlusNBetController as the fields initialise: one extends the
 * request form, the other passes on the answer's data.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool AskForMaxPlusN = ExtendedParams.Add(ExtendedLoginParamsStep.MaxPlusNBetController, form => MaxPlusNBetController.Instance.AddExtendedLoginParams(form));
    public static readonly bool MaxPlusN = Extended.Add(ExtendedLoginStep.MaxPlusNBetController, answer => MaxPlusNBetController.Instance.InitialiseData(answer.dataNode));
}
