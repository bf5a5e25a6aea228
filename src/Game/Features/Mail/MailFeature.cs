namespace Vantry.Game;

internal sealed class MailFeature : Feature
{
    public MailFeature()
    {
        OnLogin(nameof(MailManager), static done => MailManager.Instance.Initialization(done));
        AddFormOpener(UIFormId.MailForm, static (data, open) => MailManager.Instance.RequestSync(() => open(UIFormId.MailForm, data)));
    }
}
