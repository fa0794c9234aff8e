/*
 * Registers the survey's popup under the id that shows and hides it.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int GAME_EXIT_SURVEY = Add("Popups/Game/GameExitSurvey");
}
