/*
 * Sends the exit survey's switch and questions with the extended login, after checking them when
 * the content is read.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.ExitSurvey;

/// <summary>Asks players why they leave their first games: Content/exitSurvey.json. The answers are in the statistics.</summary>
public sealed class ExitSurveyFeature(ContentFiles content) : Feature
{
    private sealed class Survey : IJsonOnDeserialized
    {
        public required bool FeatureActive;
        public required GameExitSurveyConfigData Data;

        public void OnDeserialized()
        {
            // Throwing here makes reading the content fail, so an invalid survey never reaches a
            // client.
            if (!Data.IsValid) throw new JsonException("The survey needs a version, and options with texts for both situations");
        }
    }

    private readonly Content<Survey> survey_ = content.Open<Survey>("exitSurvey");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var (isActive, data) = (survey_.Always.FeatureActive, survey_.Always.Data);
        // A client that names the current version gets the switch without the questions. Changed
        // questions therefore need a new version, or such clients keep the old ones.
        answer["gameExitSurvey"] = Records.ToNode(new GameExitSurveyAnswer
        {
            featureActive = isActive, data = call["gameExitSurvey"] == data.version ? null : data,
        });
    }
}
