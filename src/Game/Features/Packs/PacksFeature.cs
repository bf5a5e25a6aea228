namespace Vantry.Game;

internal sealed class PacksFeature : Feature
{
    public PacksFeature()
    {
        foreach (string effect in PackFigures.All)
        {
            Plays(effect, static effect => PackFigures.Create(effect));
        }

        AtLogin(nameof(TriggerPackMgr), static done => TriggerPackMgr.Instance.Initialization(done));
        AtLogin(nameof(FirstTimeTopUpMgr), static done => FirstTimeTopUpMgr.Instance.Initialization(done));
        AtLogin(nameof(LandparcelGiftManager), static _ => LandparcelGiftManager.Instance.Initialization());
        AtLogin(nameof(TimeLimitPackMgr), static done => TimeLimitPackMgr.Instance.Initialization(done));
        AtLogin(nameof(MonthCardMgr), static done => MonthCardMgr.Instance.Initialization(done));
        AtLogin(nameof(UnlimitPackMgr), static done => UnlimitPackMgr.Instance.Initialization(done));
        AtLogin(nameof(PiggyBankManager), static _ => PiggyBankManager.Instance.Initialization());
        Frames(static () => new PackEntrances());
        GameTaskMgr.Owns(TaskOwner.TriggerPack, static sent => TriggerPackMgr.Instance.VerifyTaskByServer(sent.ProductId),
            static kind => TriggerPackMgr.Instance.VerifyTask(kind));
        GameTaskMgr.Owns(TaskOwner.UnlimitPack, static sent => UnlimitPackMgr.Instance.VerifyTaskByServer(sent.ProductId),
            static kind => UnlimitPackMgr.Instance.VerifyTask(kind));
    }
}
