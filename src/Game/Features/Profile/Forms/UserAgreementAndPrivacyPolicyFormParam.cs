namespace Vantry.Game;

/// <summary>Selects the text of <see cref="UserAgreementAndPrivacyPolicyForm"/>.</summary>
public sealed class UserAgreementAndPrivacyPolicyFormParam
{
    public const int UserAgreement = 0;
    public const int PrivacyPolicy = 1;

    public int Mode = UserAgreement;
}
