namespace Vantry.Game;

internal sealed class MailFeature : Feature
{
    public MailFeature()
    {
        AtLogin(nameof(MailManager), static done => MailManager.Instance.Initialization(done));
        Opens(UIFormId.MailForm, static (data, open) => MailManager.Instance.RequestSync(() => open(UIFormId.MailForm, data)));
    }
}
