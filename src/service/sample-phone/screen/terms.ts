// Answers the form within the page, without sending it, and asks for a question when there is
// none.
document.querySelector<HTMLFormElement>('#questions')!.addEventListener('submit', event => {
  event.preventDefault();
  const question = new FormData(event.target as HTMLFormElement).get('question');
  const answer = question ? 'Thank you. We will answer soon.' : 'Please write a question first.';
  document.querySelector('#answer')!.textContent = answer;
});
