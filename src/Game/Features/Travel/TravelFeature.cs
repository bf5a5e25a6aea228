namespace Vantry.Game;

internal sealed class TravelFeature : Feature
{
    private const int c_Percent = 100;

    public TravelFeature()
    {
        OnLogin(nameof(TravelMgr), static done => TravelMgr.Instance.Initialization(done));
        UserDataManager.MaxTravelTicket = static () => TravelMgr.Instance.MaxTravelTicket;
        AddConditions(
            static () => new TravelConditionItem(),
            static () => new TravelLevelConditionItem(),
            static () => new PostCardConditionItem()
        );
        GameTaskMgr.AddMeasure(
            Condition.DestinationProgress,
            static asked => (int)(TravelMgr.Instance.GetAreaProgress(asked.GetConditionParamA) * c_Percent + 0.001f)
        );
    }
}
