namespace Vantry.Game;

internal sealed class PacksFeature : Feature
{
    public PacksFeature()
    {
        foreach (string effect in PackFigures.All)
        {
            AddEffectFigure(effect, static effect => PackFigures.Create(effect));
        }

        OnLogin(nameof(TriggerPackMgr), static done => TriggerPackMgr.Instance.Initialization(done));
        OnLogin(nameof(FirstTimeTopUpMgr), static done => FirstTimeTopUpMgr.Instance.Initialization(done));
        OnLogin(nameof(LandparcelGiftManager), static _ => LandparcelGiftManager.Instance.Initialization());
        OnLogin(nameof(TimeLimitPackMgr), static done => TimeLimitPackMgr.Instance.Initialization(done));
        OnLogin(nameof(MonthCardMgr), static done => MonthCardMgr.Instance.Initialization(done));
        OnLogin(nameof(UnlimitPackMgr), static done => UnlimitPackMgr.Instance.Initialization(done));
        OnLogin(nameof(PiggyBankManager), static _ => PiggyBankManager.Instance.Initialization());
        AddHudPart(static () => new PackEntrances());
        GameTaskMgr.AddOwner(
            TaskOwner.TriggerPack,
            static sent => TriggerPackMgr.Instance.VerifyTaskByServer(sent.ProductId),
            static kind => TriggerPackMgr.Instance.VerifyTask(kind)
        );
        GameTaskMgr.AddOwner(
            TaskOwner.UnlimitPack,
            static sent => UnlimitPackMgr.Instance.VerifyTaskByServer(sent.ProductId),
            static kind => UnlimitPackMgr.Instance.VerifyTask(kind)
        );
    }
}
