// Signs in automatically on the portal's form, but not again after a failure.
(() => {
  const form = document.querySelector('form[action$="portal/enter"]');
  if (!form || location.search.includes('failed')) return;
  form.username.value = 'PLACEHOLDER_USERNAME';
  form.password.value = 'PLACEHOLDER_PASSWORD';
  form.submit();
})();
